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

/** Which world the build is for: "production", or the name of another. */
export const ENVIRONMENT: string = process.env.EXPO_PUBLIC_ENVIRONMENT || 'production';

/** The backend REST API, ending in "/api". */
export const SERVER_URL = env.API_URL;

/** The backend itself. A build without settings finds there what the sandbox plays beside it: chains, exchange, bridge. */
export const BACKEND_URL = env.API_URL.replace(/\/api$/, '');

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

/** True when the backend is on this machine. Only then may anything on this machine pass for a trusted host. */
export const IS_LOCAL_BACKEND: boolean = new URL(env.API_URL).hostname === 'localhost';

/** What a setting names, parted by commas, in small letters. */
export const partedByCommas = (setting: string): readonly string[] =>
  setting
    .toLowerCase()
    .split(/[\s,]+/)
    .filter(Boolean);

/** Hosts parted by commas; the sandbox has each provider on a host of its own. */
const hosts = (setting: string | undefined, real: string, ofSandbox: string): readonly string[] =>
  partedByCommas(setting || (IS_LOCAL_BACKEND ? ofSandbox : real));

/** Whose pages people may pay on: the providers of purchases and payouts with ordinary money. */
export const RAMP_HOSTS = {
  /** Coinbase's payment buttons. */
  coinbasePay: hosts(process.env.EXPO_PUBLIC_COINBASE_PAY_HOST, 'pay.coinbase.com', 'coinbase.localhost'),
  /** MoonPay's pages for selling: the real one and the one for trials. */
  moonPaySell: hosts(
    process.env.EXPO_PUBLIC_MOONPAY_SELL_HOSTS,
    'sell.moonpay.com,sell-sandbox.moonpay.com',
    'moonpay.localhost',
  ),
  /**
   * MoonPay's checkout inside the app: its API and its frames. MoonPay's real ones speak otherwise than this app's kit, so
   * without a setting there are none, and people pay on MoonPay's own page.
   */
  moonPayKit: hosts(process.env.EXPO_PUBLIC_MOONPAY_KIT_HOSTS, '', 'moonpay.localhost,localhost'),
};

/** MoonPay's public sites, where its terms and notices stand. */
export const MOONPAY_WEB_URL = address(process.env.EXPO_PUBLIC_MOONPAY_WEB_URL, 'https://www.moonpay.com');
export const MOONPAY_DOCS_URL = address(process.env.EXPO_PUBLIC_MOONPAY_DOCS_URL, 'https://dev.moonpay.com');

export const DISCORD_WEB_REDIRECT_URI = `${env.WEB_DOMAIN}/oauth/discord`;
export const X_WEB_REDIRECT_URI = `${env.WEB_DOMAIN}/oauth/x`;
/** Where people's pages on X stand. */
export const X_WEB_URL = address(process.env.EXPO_PUBLIC_X_WEB_URL, 'https://x.com');

/** The support chat for people who can't get into the app. */
export const SUPPORT_URL = process.env.EXPO_PUBLIC_SUPPORT_URL || `${env.WEB_DOMAIN}/support`;

/** The bot that looks at what people say they have done for a mission. */
export const TASK_BOT_URL = process.env.EXPO_PUBLIC_TASK_BOT_URL || `${env.WEB_DOMAIN}/task-bot`;

/** Apple gives the listing its number, and so its address, only when the app is registered there. */
export const APP_STORE_URL = process.env.EXPO_PUBLIC_APP_STORE_URL || 'https://apps.apple.com/app/nuvra';
export const PLAY_STORE_URL = 'https://play.google.com/store/apps/details?id=app.nuvra.mobile';

type IdentityV2Runtime = 'v2' | 'legacy' | 'server';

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

/** Contracts that a build trusts with a wallet's money, parted by commas, in small letters. Only the sandbox's need no setting. */
export const trustedContracts = (setting: string | undefined, ofSandbox: string): readonly string[] =>
  partedByCommas(setting || (IS_LOCAL_BACKEND ? ofSandbox : ''));
