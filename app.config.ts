import type { ExpoConfig } from 'expo/config';

/** Where Google sends people back to on an iPhone: the app's client id, turned round. */
const googleReturn = process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID?.split('.').reverse().join('.');

const config: ExpoConfig = {
  name: 'Nuvra',
  slug: 'nuvra',
  scheme: 'nuvra',
  version: '1.0.0',
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  icon: './assets/images/icon.png',
  backgroundColor: '#141414',
  android: {
    package: 'app.nuvra.mobile',
    adaptiveIcon: { foregroundImage: './assets/images/icon-foreground.png', backgroundColor: '#0B0D08' },
  },
  ios: { bundleIdentifier: 'app.nuvra.mobile', supportsTablet: false, usesAppleSignIn: true },
  web: { bundler: 'metro', output: 'single', favicon: './assets/images/favicon.png', name: 'Nuvra' },
  plugins: [
    // In the browser every route that loads by itself holds the first screen up for 0.3 s. What is heavy and not
    // needed at the start is imported where it is used.
    ['expo-router', { root: './src/app', asyncRoutes: { web: false } }],
    [
      'expo-splash-screen',
      {
        image: './assets/images/splash-icon.png',
        imageWidth: 120,
        backgroundColor: '#F2F2F2',
        dark: { image: './assets/images/splash-icon-dark.png', backgroundColor: '#141414' },
      },
    ],
    'expo-secure-store',
    'expo-localization',
    'react-native-edge-to-edge',
    'expo-apple-authentication',
    ...(googleReturn
      ? [['@react-native-google-signin/google-signin', { iosUrlScheme: googleReturn }] as [string, object]]
      : []),
  ],
  experiments: { typedRoutes: true, reactCompiler: true },
};

export default config;
