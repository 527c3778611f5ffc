import { delay } from '@/core/chains/delay';
import { POLYGON_PUSD_ADDRESS } from '@/core/chains/polygonTokens';
import { smallerOf } from '@/core/hyperliquid/cash/usdc';
import type { PredictionPurchaseTerms } from '@/core/predictions/purchases/purchaseRecords';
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
 * How much cash may move to the pocket that pays, in the units of a review: what is missing there for `most`, as the app
 * itself reads it, and what moving it costs, as the person has read. Where it goes only the answer knows, so that the
 * purchase and a move that never arrives cost no more together than the person has agreed to.
 */
export async function findMostMoved(
  { platform, funding, venueFeeReserveUsd }: PredictionPurchaseTerms,
  most: bigint,
  buyer: Buyer,
): Promise<bigint> {
  if (!funding) return 0n;
  // At the price limit the venue's fee is a little higher than the one on the review.
  const needed = most + smallerOf(needUnits(venueFeeReserveUsd), most / 20n);
  const cost = smallerOf(needUnits(funding.impactUsd), most / 10n + 5n * DOLLAR);
  const debit = needUnits(funding.debitUsd);
  for (let looks = 1; looks <= LOOKS; looks += 1) {
    if (looks > 1) await delay(PAUSE_MS);
    const held = await readPocket(platform, buyer);
    const missing = needed > held ? needed - held : 0n;
    if (debit <= missing + cost) return debit;
  }
  throw new CashHeldError();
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
