import { findRefused } from '@/core/refusals';
import type { EvmSponsorshipIntent } from '@/core/sdk/chainPlatform/GaslessService';
import { translate } from '@/core/translate';
import { findSponsoredEvmService } from '@/core/wallet/secure/evmServices';
import { waitAtMost } from '@/platform/timeLimit';
import { delay } from '../delay';
import { GaslessExecutionError, StaleGaslessIntentError } from './gaslessErrors';

/** What only the chain can tell of a sponsored execution. */

/** The wallet's own payments have their blocks by then, unless the network is busy. */
const LONGEST_WAIT = 6000;
const LOOK_EVERY = 1000;

/**
 * Waits until it is the authorization's turn. The chain skips one whose number isn't the wallet's next, without a word: the
 * calls then go to a plain account, succeed, and do nothing.
 */
export async function waitForTurn(intent: EvmSponsorshipIntent): Promise<void> {
  const { chainId, userAddress = '', authorizationData } = intent;
  if (!authorizationData) return;
  const service = findSponsoredEvmService(chainId);
  const look = async () => service?.isNextNonce(userAddress, authorizationData.nonce);
  const endsAt = Date.now() + LONGEST_WAIT;
  let isNext: boolean | undefined;
  for (let left = LONGEST_WAIT; left > 0 && service; left = endsAt - Date.now()) {
    const answer = look().catch(() => undefined);
    isNext = (await waitAtMost(left, answer)) ?? isNext;
    if (isNext) return;
    await delay(LOOK_EVERY);
  }
  // A node that says nothing keeps nobody from paying.
  if (isNext === false) throw new StaleGaslessIntentError();
}

/** By then a node has learned of a block that the sponsor has seen. */
const LAG_MS = 2000;
/** Somebody waits to hear that their money has left. Without an answer the sponsor's word counts. */
const MOST_TIME = 5000;

/** Fails when the calls were undone. The sponsor may go by its own transaction, which succeeds all the same. */
export async function needEffect(
  { intentId, chainId }: Pick<EvmSponsorshipIntent, 'intentId' | 'chainId'>,
  txHash: string,
): Promise<void> {
  const node = findSponsoredEvmService(chainId)?.getProvider();
  const look = async () => (await node?.getTransactionReceipt(txHash)) ?? undefined;
  const trace = await waitAtMost(MOST_TIME, findRefused(look, LAG_MS));
  if (trace?.kind !== 'there' || trace.found.status === 1) return;
  throw new GaslessExecutionError(translate('wallet.sponsored.failed', 'The sponsored transaction failed.'), {
    code: 'TRANSACTION_REVERTED',
    safeToFallback: false,
    intentId,
    txHash,
  });
}
