import { closeNonces, openNonce, readOpenNonces } from '@/core/chains/evm/openNonces';
import { signingNow } from '@/core/serverClock';
import type { RelayStepItem } from '@/core/wallet/secure/relaySteps';
import { isHLTestnet } from '../network';
import { findSentMoney } from './findSentMoney';

/**
 * What stands before the exchange may refuse a signed transfer and keep it, and the exchange takes it for days. So the next
 * one takes its nonce, until that is too old: then only one of the two can ever count.
 */
const senderOf = (user: string) => ({ chainId: isHLTestnet() ? 998 : 999, address: user });

/** The exchange takes no older nonce. */
const OLDEST_MS = 2 * 86_400_000;

export function findRefusedNonce(user: string): number | undefined {
  closeNonces(senderOf(user), signingNow() - OLDEST_MS);
  return readOpenNonces(senderOf(user))[0]?.nonce;
}

/** False when the device can't keep it: then the transfer still counts as possibly sent. */
export function noteRefusedNonce(user: string, nonce: number): boolean {
  try {
    openNonce(senderOf(user), { nonce });
    return true;
  } catch {
    return false;
  }
}

/** For one that is signed again, that is used by now, or that the bridge does not take once more. */
export const forgetRefusedNonce = (user: string, nonce: number): void =>
  closeNonces(senderOf(user), nonce + 1);

/**
 * The steps of a quote, with the nonce of a refused transfer in place of their own: their owner signs for the bridge which
 * transfer its nonce stands for. Fails, once, when the refused one was made after all: the person may be about to pay again.
 */
export async function withRefusedNonce(
  steps: readonly RelayStepItem[],
  user: string,
): Promise<readonly RelayStepItem[]> {
  const refused = findRefusedNonce(user);
  if (refused === undefined) return steps;
  if (await findSentMoney({ user, nonce: refused }).catch(() => false)) {
    forgetRefusedNonce(user, refused);
    const { LateArrivalError } = await import('@/core/chains/venue/refusedBatches');
    throw new LateArrivalError();
  }
  const own = steps.map(({ data }) => Number(Object(data).nonce)).find(Boolean);
  if (!own) return steps;
  return JSON.parse(JSON.stringify(steps).replace(new RegExp(`\\b${own}\\b`, 'g'), String(refused)));
}
