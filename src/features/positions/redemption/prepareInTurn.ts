import { delay } from '@/core/chains/delay';
import { createPredictionsSDKBridge } from '@/core/trading/platformService';
import { type PendingRedemption, usePolymarketTradingStore } from '@/core/trading/tradingStore';
import { readRedemptionPreparation } from './preparation';
import type { PositionRedemptionParams } from './redemptionParams';
import { areSharesGone } from './sharesLeft';

/** There is nothing to redeem any more. */
export class AlreadyCollectedError extends Error {
  override name = 'AlreadyCollectedError';
}

type Preparation = ReturnType<typeof readRedemptionPreparation>;

/** What the backend names of a position, both times that it is asked. */
export const nameRedeemedPosition = ({
  conditionId,
  tokenId,
  negativeRisk,
  amounts,
}: PositionRedemptionParams) => ({
  conditionId,
  tokenId,
  ...(typeof negativeRisk === 'boolean' && { negativeRisk }),
  ...(amounts && { amounts }),
});

export async function prepareRedemption(params: PositionRedemptionParams): Promise<Preparation> {
  const request = { ...nameRedeemedPosition(params), shareBalance: params.shareBalance };
  return readRedemptionPreparation(await createPredictionsSDKBridge('polymarket').prepareRedeem(request));
}

/** Prepares a redemption for the moment in which the wallet can make it: the venue takes one of a deposit wallet at a time. */
export async function prepareInTurn(key: string, params: PositionRedemptionParams): Promise<Preparation> {
  const preparation = await prepareUnlessCollected(params);
  const hasWaited = preparation.terms.walletType === 'deposit' && (await waitForOthers(key));
  return hasWaited ? prepareUnlessCollected(params) : preparation;
}

/** The venue's list may still have what it has collected by itself. */
async function prepareUnlessCollected(params: PositionRedemptionParams): Promise<Preparation> {
  const [prepared, isGone] = await Promise.all([
    prepareRedemption(params).then(
      (preparation) => ({ preparation }),
      (failure: unknown) => ({ failure }),
    ),
    areSharesGone(params.tokenId),
  ]);
  if (isGone) throw new AlreadyCollectedError();
  if ('failure' in prepared) throw prepared.failure;
  return prepared.preparation;
}

const POLL_MS = 1000;
/** Whatever has no block by then is waited for no longer. */
const LONGEST_WAIT_MS = 30_000;

/** Settles once the redemptions that were begun before this one have their blocks, and says whether there were any. */
async function waitForOthers(key: string): Promise<boolean> {
  let hasWaited = false;
  while (await isAnotherFirst(key)) {
    hasWaited = true;
    await delay(POLL_MS);
  }
  return hasWaited;
}

async function isAnotherFirst(key: string): Promise<boolean> {
  for (const redemption of usePolymarketTradingStore.getState().pendingRedemptions.values()) {
    if (redemption.key === key) break;
    if (await isUnderWay(redemption)) return true;
  }
  return false;
}

async function isUnderWay({ phase, transactionHash, submittedAt = 0 }: PendingRedemption): Promise<boolean> {
  if (phase !== 'confirming') return true;
  if (!transactionHash || Date.now() - submittedAt > LONGEST_WAIT_MS) return false;
  const { polygonService } = await import('@/core/chains/evm/PolygonService');
  const receipt = polygonService.getProvider().getTransactionReceipt(transactionHash);
  return (await receipt.catch(() => null)) === null;
}
