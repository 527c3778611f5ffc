import { APP_CHAIN } from './chains';

/** Where the sandbox listens; a build without settings of its own talks to it. */
const SANDBOX = 'http://localhost:8787';

const address = (setting: string | undefined, fallback: string) => (setting || fallback).replace(/\/+$/, '');

/** The build's service addresses; none ends in a slash. */
export const env = {
  // Each setting is written out in full: the bundler puts its value here.
  API_URL: address(process.env.EXPO_PUBLIC_API_URL, `${SANDBOX}/api`),
  MPC_API_URL: address(process.env.EXPO_PUBLIC_MPC_API_URL, SANDBOX),
  CDN_URL: address(process.env.EXPO_PUBLIC_CDN_URL, SANDBOX),
  WEB_DOMAIN: address(process.env.EXPO_PUBLIC_WEB_DOMAIN, SANDBOX),
};

export const ENVIRONMENT: string = 'production';

/** The backend REST API, ending in "/api". */
export const SERVER_URL = env.API_URL;

/** The socket address that belongs to a REST address: http becomes ws, https becomes wss. */
export function webSocketAddress(apiUrl: string): string {
  return `${apiUrl.replace(/\/+$/, '')}/v1/ws`.replace(/^http/, 'ws');
}

export const WS_URL = webSocketAddress(env.API_URL);

/** Milliseconds that the backend has to begin its answer. */
export const API_TIMEOUT = 30000;

export const SolanaDerivationPath = "m/44'/501'/0'/0'";
export const POLYGON_CHAIN = APP_CHAIN.POLYGON;

export const APP_CONFIG = {
  REFRESH_TOKEN_THRESHOLD: 300000,
  WALLET_CLEANUP_INTERVAL: 60000,
  AUTO_LOCK_TIMEOUT: 300000,
} as const;

export const DISCORD_WEB_REDIRECT_URI = `${env.WEB_DOMAIN}/oauth/discord`;
export const X_WEB_REDIRECT_URI = `${env.WEB_DOMAIN}/oauth/x`;

/** The support chat for people who can't get into the app. */
export const SUPPORT_URL = process.env.EXPO_PUBLIC_SUPPORT_URL || `${env.WEB_DOMAIN}/support`;

export const APP_STORE_URL = 'https://apps.apple.com/app/nuvra';
export const PLAY_STORE_URL = 'https://play.google.com/store/apps/details?id=app.nuvra.mobile';

export type IdentityV2Runtime = 'v2' | 'legacy' | 'server';

/** Which identity protocol to speak. Only builds for development may choose it; others follow the server. */
export function resolveIdentityV2RuntimeOverride({
  development,
  environment,
  configuredValue,
}: {
  development: boolean;
  environment: string;
  configuredValue: string;
}): IdentityV2Runtime {
  const mayChoose = development || environment !== 'production';
  return mayChoose && (configuredValue === 'v2' || configuredValue === 'legacy') ? configuredValue : 'server';
}

export const IDENTITY_V2_RUNTIME_OVERRIDE: IdentityV2Runtime = 'server';
