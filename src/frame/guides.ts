import { type Href, router } from 'expo-router';

/** Only the up-or-down guide has a screen. */
export const GUIDE_ROUTES = {
  perps: '/guides/perps',
  upOrDown: '/guides/up-or-down',
  vaultGlossary: '/guides/vault-glossary',
  vaults: '/guides/vaults',
} as const;

export function openGuide(key: keyof typeof GUIDE_ROUTES): void {
  router.push(GUIDE_ROUTES[key] as Href);
}
