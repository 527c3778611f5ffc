import type { SdkConnection } from '@/core/sdk/BaseService';
import { API_TIMEOUT } from '@/core/sdk/environment';
import { NuvraError } from '@/core/sdk/NuvraError';
import { noteSender, sendToBackend } from '@/core/sdk/sendToBackend';

export type SeasonXpSdk = Pick<SdkConnection, 'getConfig'>;

/**
 * One request of the season's XP as whoever is signed in. With a `body` it is a POST. A refusal is an
 * error that begins with `failure` and keeps its status.
 */
export async function requestSeasonXp(
  sdk: SeasonXpSdk,
  path: `/xp/${string}`,
  failure: string,
  body?: object,
): Promise<unknown> {
  const baseUrl = sdk.getConfig()?.baseUrl;
  if (!baseUrl) throw new Error('Nuvra API baseUrl is not configured');
  const request = {
    method: body ? 'POST' : 'GET',
    headers: { 'Content-Type': 'application/json' },
    body: body && JSON.stringify(body),
    timeoutMs: API_TIMEOUT,
    sender: await noteSender(),
  };
  return await sendToBackend(`${baseUrl}${path}`, request, (response) => {
    if (response.ok) return response.json();
    throw new NuvraError(`${failure} (${response.status})`, 'SEASON_XP_FAILED', response.status);
  });
}
