/*
 * Asks the backend for one page of the board with plain fetch parameters and a token that the
 * caller hands in. The answer goes through `readBoard`, which returns the JSON unparsed by any
 * schema, so the caller has to check its shape, or throws an error that carries the status.
 */
import { readJson, withHttpFacts } from '@/core/predictions/transport/errors';
import { isRecord, parseJson, readText } from '@/core/records';
import { SERVER_URL } from '@/core/sdk/environment';
import { noteSender, sendToBackend, sessionTokens } from '@/core/sdk/sendToBackend';
import type { OfficialLeaderboardQuery } from './traderRecords';

/** One page of Polymarket's board, asked for directly: for callers without the analytics client. */
export async function getOfficialPolymarketLeaderboard(
  { category, timePeriod, orderBy, limit, offset, user, userName }: OfficialLeaderboardQuery,
  accessToken: string | null,
): Promise<unknown> {
  const query = new URLSearchParams({
    category,
    timePeriod,
    orderBy,
    limit: String(limit),
    offset: String(offset),
    ...(user && { user }),
    ...(userName && { userName }),
  });
  // The getter stands after the spread, so the token handed in is the one given out, whatever the
  // session holds by then.
  const sender = await noteSender({ ...sessionTokens, getAccessToken: () => accessToken });
  return await sendToBackend(
    `${SERVER_URL}/v1/traders/polymarket-leaderboard?${query}`,
    { sender },
    readBoard,
  );
}

async function readBoard(response: Response): Promise<unknown> {
  if (response.ok) return readJson(response);
  const { status } = response;
  // Read as text first, since a failed answer need not be JSON: a 502 with "no JSON" as its body
  // ends in the message with the status.
  const parsed = parseJson(await response.text());
  const body = isRecord(parsed) ? parsed : {};
  const message =
    readText(body.details) ?? readText(body.error) ?? `Polymarket leaderboard request failed (${status})`;
  throw withHttpFacts(new Error(message), { status, code: 'UNKNOWN', responseObserved: true });
}
