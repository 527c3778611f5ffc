import { copyFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import type { ExpoConfig } from 'expo/config';
import {
  AndroidConfig,
  type ConfigPlugin,
  withAndroidManifest,
  withDangerousMod,
  withMainApplication,
} from 'expo/config-plugins';

/** Where Google sends people back to on an iPhone: the app's client id, turned round. */
const googleReturn = process.env.EXPO_PUBLIC_GOOGLE_IOS_CLIENT_ID?.split('.').reverse().join('.');

/**
 * The website's pages that open in the app where it is installed. Its others (terms, support, the answers of other
 * services) stay in the browser.
 */
const SHARED_PAGES = [
  ...['airdrop', 'cashback', 'chat', 'guilds', 'hip4', 'invite', 'join', 'markets', 'news', 'portfolio'],
  ...['prediction', 'predictions', 'ref', 'social', 'sports', 'up-or-down'],
];
const website = process.env.EXPO_PUBLIC_WEB_DOMAIN?.match(/^https:\/\/([^/:]+)\/*$/)?.[1];

// Half the settings would lead people to addresses that only the sandbox has.
const {
  EXPO_PUBLIC_API_URL: backend,
  EXPO_PUBLIC_MPC_API_URL: walletService,
  EXPO_PUBLIC_CDN_URL: pictures,
} = process.env;
const isWhole = /\/api\/*$/.test(backend ?? '') && walletService && pictures && website;
if (backend?.startsWith('https:') && !isWhole) {
  throw new Error(
    'EXPO_PUBLIC_API_URL ends in /api, and needs MPC_API_URL, CDN_URL and WEB_DOMAIN (https://…, no path) beside it',
  );
}

const {
  NUVRA_UPDATES_URL: updatesUrl,
  NUVRA_UPDATES_CERTIFICATE: codeSigningCertificate,
  NUVRA_PROJECT_ID: projectId,
} = process.env;
// An update is code that can reach the wallets. The phone runs it only with our signature.
if (updatesUrl && !codeSigningCertificate)
  throw new Error('NUVRA_UPDATES_URL needs NUVRA_UPDATES_CERTIFICATE');
const codeSigningMetadata = { keyid: 'main', alg: 'rsa-v1_5-sha256' } as const;

/** Android's network library repeats requests on its own. Those that may move money must leave once. */
const withRequestsSentOnce: ConfigPlugin = (app) =>
  withDangerousMod(
    withMainApplication(app, (main) => {
      const start = 'loadReactNative(this)';
      const { contents } = main.modResults;
      if (!contents.includes(start)) throw new Error(`The Android project has no ${start}`);
      if (!contents.includes('SendOnce')) {
        main.modResults.contents = contents.replace(start, `SendOnce.install()\n    ${start}`);
      }
      return main;
    }),
    [
      'android',
      async (project) => {
        const { projectRoot } = project.modRequest;
        const { path } = await AndroidConfig.Paths.getMainApplicationAsync(projectRoot);
        copyFileSync(
          join(projectRoot, 'src/platform/android/SendOnce.java'),
          join(dirname(path), 'SendOnce.java'),
        );
        return project;
      },
    ],
  );

/** The sandbox has no certificate: without this, nobody could try out the shrunk code of a release with it. */
const withSandbox: ConfigPlugin = (app) =>
  withAndroidManifest(app, (project) => {
    const application = AndroidConfig.Manifest.getMainApplicationOrThrow(project.modResults);
    if (!backend) application.$['android:usesCleartextTraffic'] = 'true';
    return project;
  });

/**
 * The schemes of other wallet apps, and of their payment links. A phone tells only of schemes that are declared whether
 * something opens them.
 */
const walletSchemes = ['metamask', 'phantom', 'slush', 'trust', 'rabby', 'solflare', 'bnc', 'solana'];

const withWalletQueries: ConfigPlugin = (app) =>
  withAndroidManifest(app, (project) => {
    const { manifest } = project.modResults;
    const declared = JSON.stringify(manifest.queries ?? []);
    const missing = walletSchemes.filter((scheme) => !declared.includes(`"android:scheme":"${scheme}"`));
    manifest.queries = [
      ...(manifest.queries ?? []),
      ...missing.map((scheme) => ({
        intent: [
          {
            action: [{ $: { 'android:name': 'android.intent.action.VIEW' } }],
            data: [{ $: { 'android:scheme': scheme } }],
          },
        ],
      })),
    ];
    return project;
  });

const config: ExpoConfig = {
  name: 'Nuvra',
  slug: 'nuvra',
  scheme: 'nuvra',
  version: '1.0.0',
  // Without an address the app takes no updates over the air, and without a project it gets no push token.
  ...(updatesUrl && {
    updates: { url: updatesUrl, codeSigningCertificate, codeSigningMetadata },
    runtimeVersion: { policy: 'appVersion' },
  }),
  ...(projectId && { extra: { eas: { projectId } } }),
  orientation: 'portrait',
  userInterfaceStyle: 'automatic',
  icon: './assets/images/icon.png',
  backgroundColor: '#141414',
  android: {
    package: 'app.nuvra.mobile',
    // The store takes each number once.
    versionCode: 1,
    googleServicesFile: process.env.NUVRA_GOOGLE_SERVICES_FILE,
    adaptiveIcon: { foregroundImage: './assets/images/icon-foreground.png', backgroundColor: '#0B0D08' },
    // Pages of card providers look at people's papers and faces, and some record what is said.
    permissions: ['CAMERA', 'RECORD_AUDIO', 'MODIFY_AUDIO_SETTINGS'].map(
      (name) => `android.permission.${name}`,
    ),
    // Asked for by Expo's template; the app doesn't draw over others.
    blockedPermissions: ['android.permission.SYSTEM_ALERT_WINDOW'],
    ...(website && {
      intentFilters: [
        {
          action: 'VIEW',
          category: ['BROWSABLE', 'DEFAULT'],
          autoVerify: true,
          data: SHARED_PAGES.flatMap((page) => [
            { scheme: 'https', host: website, path: `/${page}` },
            { scheme: 'https', host: website, pathPrefix: `/${page}/` },
          ]),
        },
      ],
    }),
  },
  ios: {
    bundleIdentifier: 'app.nuvra.mobile',
    // The store takes each number once.
    buildNumber: '1',
    supportsTablet: false,
    usesAppleSignIn: true,
    // Only what everybody uses: TLS, and what protects the person's own data and keys.
    config: { usesNonExemptEncryption: false },
    // The conversations' database looks how much room is left before it writes.
    privacyManifests: {
      NSPrivacyAccessedAPITypes: [
        {
          NSPrivacyAccessedAPIType: 'NSPrivacyAccessedAPICategoryDiskSpace',
          NSPrivacyAccessedAPITypeReasons: ['E174.1'],
        },
      ],
    },
    ...(website && { associatedDomains: [`applinks:${website}`] }),
    infoPlist: {
      LSApplicationQueriesSchemes: walletSchemes,
      // Without it, "Save Image" in the share dialog ends the app.
      NSPhotoLibraryAddUsageDescription: 'Allow $(PRODUCT_NAME) to save pictures to your photos',
    },
  },
  web: { bundler: 'metro', output: 'single', favicon: './assets/images/favicon.png', name: 'Nuvra' },
  plugins: [
    // The router's own late routes wait 0.3 s each in Suspense, nested ones one after the other. Ours use `lateScreen`.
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
    // Without it, the key of the saved conversations would be ignored.
    ['expo-sqlite', { useSQLCipher: true }],
    ['expo-notifications', { icon: './assets/images/notification-icon.png' }],
    'expo-background-task',
    // All of the app's languages are read from left to right.
    ['expo-localization', { supportsRTL: false }],
    'react-native-edge-to-edge',
    'expo-apple-authentication',
    ...(googleReturn
      ? [['@react-native-google-signin/google-signin', { iosUrlScheme: googleReturn }] as [string, object]]
      : []),
  ],
  experiments: {
    typedRoutes: true,
    reactCompiler: true,
    // What several late files share gets a chunk of its own. Otherwise all of it is loaded with the page.
    chunking: { mode: 'granular' },
  },
};

export default withSandbox(withWalletQueries(withRequestsSentOnce(config)));
