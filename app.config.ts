import type { ExpoConfig } from 'expo/config';

const version = '0.1.0';
// Android installs only what has a higher number than the app it replaces.
const [major, minor, patch] = version.split('.').map(Number) as [number, number, number];

const config: ExpoConfig = {
  name: 'Norvela',
  slug: 'norvela',
  scheme: 'norvela',
  version,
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
    versionCode: (major * 100 + minor) * 100 + patch,
    googleServicesFile: process.env.GOOGLE_SERVICES_FILE,
    permissions: ['android.permission.CAMERA'],
    blockedPermissions: [
      'android.permission.SYSTEM_ALERT_WINDOW',
      // The app adds to the gallery; what a person picks there, the phone hands over by itself.
      'android.permission.READ_EXTERNAL_STORAGE',
      'android.permission.READ_MEDIA_AUDIO',
      'android.permission.READ_MEDIA_IMAGES',
      'android.permission.READ_MEDIA_VIDEO',
      'android.permission.READ_MEDIA_VISUAL_USER_SELECTED',
      // Asked by the package of the upload's notification. The app sets no alarm and silences no phone.
      'android.permission.SCHEDULE_EXACT_ALARM',
      'android.permission.ACCESS_NOTIFICATION_POLICY',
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
    [
      'expo-font',
      {
        android: {
          // Built in, the icons are there with the first screen.
          fonts: [
            {
              fontFamily: 'ionicons',
              fontDefinitions: [
                {
                  path: './node_modules/@expo/vector-icons/build/vendor/react-native-vector-icons/Fonts/Ionicons.ttf',
                  weight: 400,
                },
              ],
            },
          ],
        },
      },
    ],
    'expo-image',
    ['expo-image-picker', { microphonePermission: false }],
    ['expo-media-library', { granularPermissions: [] }],
    'expo-sharing',
    'expo-secure-store',
    'expo-video',
    'react-native-compressor',
    './scripts/trimmer-layout.js',
    ['react-native-notify-kit', { android: { foregroundService: { types: ['dataSync'] } } }],
  ],
  experiments: { typedRoutes: true },
  extra: {
    supabaseUrl: process.env.SUPABASE_URL,
    supabaseAnonKey: process.env.SUPABASE_ANON_KEY,
    consoleUrl: process.env.CONSOLE_URL,
    updateChannel: process.env.UPDATE_CHANNEL,
  },
};

export default config;
