import { API_TIMEOUT, BACKEND_URL } from '@/core/sdk/environment';
import { getAccessToken as getSessionToken, onUnauthorized } from '@/core/session';
import { onSignedOut } from '@/core/signOut';
import { translate } from '@/core/translate';
import { getDiscovery } from './discovery/DiscoveryClient';
import { getUpOrDown } from './discovery/UpOrDownClient';
import { NuvraPredictionsClient } from './NuvraPredictionsClient';

/** The app's predictions clients. Screens and flows take them from here and make none themselves. */

/** The backend's address; every client adds its own "/api" prefix. */
export const PREDICTIONS_BASE_URL = BACKEND_URL;

let client: NuvraPredictionsClient | undefined;
/** The token that was last handed out, for callers that cannot name the refused one. */
let rememberedToken: string | null | undefined;

async function getAccessToken(): Promise<string | null> {
  const token = await getSessionToken();
  rememberedToken = token;
  return token;
}

/** `refusedToken` is the one the request was sent with; without it the last one handed out is meant. */
async function onTokenRefresh(refusedToken?: string): Promise<string> {
  const token = await onUnauthorized(refusedToken ?? rememberedToken ?? '');
  if (!token) throw new Error(translate('session.signInAgain', 'Sign in with your current account'));
  rememberedToken = token;
  return token;
}

export const predictionsAuthOptions = { getAccessToken, onTokenRefresh };

/** The one predictions client. Another instance than before means that it was reset in between. */
export function getPredictionsClient(): NuvraPredictionsClient {
  client ??= new NuvraPredictionsClient({
    baseUrl: PREDICTIONS_BASE_URL,
    timeout: API_TIMEOUT,
    ...predictionsAuthOptions,
  });
  return client;
}

export function getPredictionsClientToken(): Promise<string | null> {
  return getSessionToken();
}

export function resetPredictionsClient(): void {
  client = undefined;
  rememberedToken = undefined;
}

onSignedOut('predictions client', resetPredictionsClient);

export const discoveryClient = getDiscovery(PREDICTIONS_BASE_URL);
export const upOrDownClient = getUpOrDown(PREDICTIONS_BASE_URL);
