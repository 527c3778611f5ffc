import { firstParam, type RouteParam } from '@/frame/routeParams';

export const DEFAULT_PROFILE_SETUP_RETURN_TO = '/(tabs)/prediction';

/** Nobody wants to come back to these. */
const NEVER_RETURNED_TO = [
  '/profile-setup',
  '/email-login',
  '/mpc-pin-setup',
  '/mpc-pin-unlock',
  '/security-setup',
  '/seedconfirm',
  '/seedinput',
  '/seedphrase',
];

/** Somebody is paying, trading or writing of a trade there. What they have entered does not come back with the address. */
export const isFormPath = (path: string): boolean =>
  /^\/(?:input-action|funding|transfer-action|send|social\/thesis)(?:[/?]|$)/.test(path);

/** Where the profile screen leads on to: a path of the app, whatever its address says. */
export function sanitizeProfileSetupReturnTo(value: RouteParam | undefined): string {
  const path = firstParam(value).trim();
  const isOfTheApp = /^\/(?!\/)/.test(path) && !path.includes('\\') && !path.includes('://');
  const isWanted = !NEVER_RETURNED_TO.includes(path.split('?')[0] ?? '') && !isFormPath(path);
  return isOfTheApp && isWanted ? path : DEFAULT_PROFILE_SETUP_RETURN_TO;
}

export function buildProfileSetupHref(returnTo: string, { showXPrompt = true } = {}) {
  return {
    pathname: '/profile-setup',
    params: { returnTo: sanitizeProfileSetupReturnTo(returnTo), showX: showXPrompt ? 'true' : 'false' },
  } as const;
}
