import type { ExpoConfig } from 'expo/config';

const config: ExpoConfig = {
  name: 'Norvela',
  slug: 'norvela',
  scheme: 'norvela',
  version: '0.1.0',
  orientation: 'default',
  userInterfaceStyle: 'light',
  platforms: ['android', 'web'],
  icon: './assets/icon.png',
  android: {
    adaptiveIcon: {
      foregroundImage: './assets/icon-foreground.png',
      backgroundImage: './assets/icon-background.png',
      monochromeImage: './assets/icon-foreground.png',
    },
    package: 'app.norvela',
    permissions: ['android.permission.CAMERA'],
    blockedPermissions: [
      'android.permission.SYSTEM_ALERT_WINDOW',
      'android.permission.READ_MEDIA_AUDIO',
      // Asked by the package of the upload's notification for alarms, which the app has none of.
      'android.permission.SCHEDULE_EXACT_ALARM',
    ],
  },
  web: { bundler: 'metro', output: 'single', favicon: './assets/favicon.png' },
  plugins: [
    ['expo-router', { root: './src/routes', sitemap: false }],
    [
      'expo-splash-screen',
      { image: './assets/splash.png', imageWidth: 120, backgroundColor: '#F2F2F7' },
    ],
    ['expo-notifications', { icon: './assets/notification.png', color: '#FF9500' }],
    ['expo-camera', { recordAudioAndroid: false }],
    'expo-image',
    ['expo-image-picker', { microphonePermission: false }],
    ['expo-media-library', { granularPermissions: ['photo', 'video'] }],
    'expo-sharing',
    'expo-secure-store',
    'expo-video',
    'react-native-compressor',
    ['react-native-notify-kit', { android: { foregroundService: { types: ['dataSync'] } } }],
  ],
  experiments: { typedRoutes: true },
  extra: {
    supabaseUrl: process.env.SUPABASE_URL,
    supabaseAnonKey: process.env.SUPABASE_ANON_KEY,
    consoleUrl: process.env.CONSOLE_URL,
  },
};

export default config;
