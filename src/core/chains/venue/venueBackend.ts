import { isRecord, readText, type UnknownRecord } from '@/core/records';
import { NuvraError } from '@/core/sdk/NuvraError';
import { noteSender, sendToBackend } from '@/core/sdk/sendToBackend';

/** Asks the backend to prepare or execute a transaction of the person's wallet on the venue. */
export async function postWalletTransaction(
  baseUrl: string,
  path: string,
  body: object,
): Promise<UnknownRecord> {
  const request = {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify(body),
    sender: await noteSender(),
  };
  return await sendToBackend(baseUrl + path, request, readTransaction);
}

async function readTransaction(response: Response): Promise<UnknownRecord> {
  const read: unknown = await response.json().catch(() => undefined);
  const answer = isRecord(read) ? read : {};
  if (response.ok) return answer;
  const message =
    messageOf(answer.error) ??
    readText(answer.message) ??
    (isRecord(answer.details) ? readText(answer.details.error) : undefined) ??
    `Polymarket wallet transaction failed (${response.status})`;
  throw new NuvraError(message, 'WALLET_TRANSACTION_FAILED', response.status, answer.details, answer);
}

/** The backend names an error by a text, or by a record with a code and a message. */
const messageOf = (error: unknown): string | undefined =>
  readText(error) ?? (isRecord(error) ? readText(error.message) : undefined);
