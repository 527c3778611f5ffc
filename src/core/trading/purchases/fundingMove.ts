import { delay } from '@/core/chains/delay';
import { POLYGON_PUSD_ADDRESS } from '@/core/chains/polygonTokens';
import { atLeastZero, smallerOf } from '@/core/hyperliquid/cash/usdc';
import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';
import { ROUNDING, roomForCosts } from '@/core/wallet/signing/costRoom';
import { DOLLAR, needUnits, reviewUnits } from '../cash/reviewMoney';

/** The chain libraries come with the first purchase that needs them. */
const loadHoldings = () => import('../cash/ownHoldings');

/** Of the units of a review, one millionth of a dollar. */
const MICRO = 100n;

/** A node may go on showing for some seconds what has just been spent. */
const LOOKS = 3;
const PAUSE_MS = 1500;

interface Buyer {
  venueWallet: string | null | undefined;
  owner: string;
  /** As in `PurchaseWish`. */
  cashInOrders: string | undefined;
}

/**
 * How much cash may move to the pocket that pays, in the units of a review. Where it goes only the answer knows. So a move that
 * never arrives and the order, which spends what lies in that pocket, cost no more together than the person has read, and the
 * room for costs.
 */
export async function findMostMoved(
  terms: PredictionPurchaseTerms,
  most: bigint,
  buyer: Buyer,
): Promise<bigint> {
  const { platform, funding } = terms;
  if (!funding) return 0n;
  // Where nobody can estimate the fee, it is at most what is kept back for it.
  const fee = reviewUnits(terms.estimatedVenueFeeUsd) ?? needUnits(terms.venueFeeReserveUsd);
  const costsRead = smallerOf(fee + needUnits(funding.impactUsd), most / 10n + 5n * DOLLAR);
  const mostLeaving = most + costsRead + roomForCosts(most, DOLLAR);
  const ordered = findMostOrdered(terms, most + fee);
  const debit = needUnits(funding.debitUsd);
  for (let looks = 1; looks <= LOOKS; looks += 1) {
    if (looks > 1) await delay(PAUSE_MS);
    const held = await readPocket(platform, buyer);
    if (debit + smallerOf(held, ordered) <= mostLeaving) return debit + ROUNDING * MICRO;
  }
  throw new CashHeldError();
}

/** Shares that were counted at the expected price cost more than the amount at the highest one. */
function findMostOrdered({ target, maximumPrice }: PredictionPurchaseTerms, amount: bigint): bigint {
  if (target.kind !== 'hip4_ioc') return amount;
  return amount + atLeastZero((needUnits(target.shares) * needUnits(maximumPrice)) / DOLLAR - amount);
}

async function readPocket(
  platform: PredictionPurchaseTerms['platform'],
  { venueWallet, owner, cashInOrders }: Buyer,
): Promise<bigint> {
  const { readExchangeHolding, readVenueHolding } = await loadHoldings();
  if (platform === 'hyperliquid') return (await readExchangeHolding(owner)).held * MICRO;
  if (!venueWallet) return 0n;
  // The older dollars pay for nothing there, nor does what orders hold. That lies in the wallet all the same, and only the
  // backend knows how much it is: it counts as far as the person has read it.
  const cash = (await readVenueHolding(venueWallet, [POLYGON_PUSD_ADDRESS])).held * MICRO;
  const inOrders = reviewUnits(cashInOrders) ?? 0n;
  return cash > inOrders ? cash - inOrders : 0n;
}

/**
 * More is to be moved than the pocket lacks. An order may have come since, which holds what lies there. Whoever moves cash
 * there themselves can buy all the same, and this code offers them that.
 */
class CashHeldError extends Error {
  override name = 'CashHeldError';
  readonly code = 'PREDICTION_SOURCE_CASH_INSUFFICIENT';
}
