import type { SdkConnection } from '@/core/sdk/BaseService';
import { API_TIMEOUT } from '@/core/sdk/environment';
import { NuvraError } from '@/core/sdk/NuvraError';
import { getAccessToken } from '@/core/session';
import { withTimeLimit } from '@/platform/timeLimit';

export type SeasonXpSdk = Pick<SdkConnection, 'getConfig'>;

/**
 * One request of the season's XP, tried once, as whoever is signed in. With a `body` it is a POST. A refusal is an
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
  const token = await getAccessToken();
  return withTimeLimit(API_TIMEOUT, async (signal) => {
    const response = await fetch(`${baseUrl}${path}`, {
      method: body ? 'POST' : 'GET',
      headers: {
        'Content-Type': 'application/json',
        ...(token && { Authorization: `Bearer ${token}` }),
      },
      ...(body && { body: JSON.stringify(body) }),
      signal,
    });
    if (!response.ok) {
      throw new NuvraError(`${failure} (${response.status})`, 'SEASON_XP_FAILED', response.status);
    }
    return response.json();
  });
}
