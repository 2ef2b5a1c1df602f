/** In a browser the link comes back to the page itself. */
export const recoveryAddress = () => `${window.location.origin}/?type=recovery`;
