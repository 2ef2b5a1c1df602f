/**
 * French texts for signing in, signing out and asking for a password reset. `forgotSent` is worded
 * conditionally, so it does not reveal whether an account exists for the email.
 */
export const auth = {
  login: 'Se connecter',
  email: 'Email',
  password: 'Mot de passe',
  logout: 'Déconnexion',
  loginError: 'Email ou mot de passe incorrect',
  welcome: 'Bienvenue',
  subtitle: 'L’école intelligente',
  forgotPassword: 'Mot de passe oublié ?',
  forgotNeedEmail: "Entrez d'abord votre email ci-dessus.",
  forgotSending: 'Envoi en cours…',
  forgotSent:
    'Si cet email existe, un lien de réinitialisation vient de vous être envoyé. Vérifiez votre boîte mail.',
  poweredBy: 'Propulsé par Norvela',
} as const;
