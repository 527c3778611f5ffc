import { env, IS_LOCAL_BACKEND } from '@/core/sdk/environment';

/** Where people who signed up with Polymarket by email or a social login get their key: at the service that made it. */
export const POLYMARKET_KEY_EXPORT_URL =
  process.env.EXPO_PUBLIC_POLYMARKET_KEY_EXPORT_URL ||
  (IS_LOCAL_BACKEND ? `${env.WEB_DOMAIN}/key-export` : 'https://reveal.magic.link/polymarket');
