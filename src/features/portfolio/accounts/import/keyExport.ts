import { env } from '@/core/sdk/environment';

/** Polymarket's own page, where people who signed up with an email address or a social login get their key. */
export const POLYMARKET_KEY_EXPORT_URL =
  process.env.EXPO_PUBLIC_POLYMARKET_KEY_EXPORT_URL || `${env.WEB_DOMAIN}/key-export`;
