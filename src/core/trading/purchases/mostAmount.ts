import { atLeastZero, smallerOf } from '@/core/hyperliquid/cash/usdc';
import type { PredictionPurchaseTerms, PurchaseFunding } from '@/core/predictions/purchases/purchaseRecords';
import { roomForCosts } from '@/core/wallet/signing/costRoom';
import { DOLLAR, needUnits } from '../cash/reviewMoney';

/**
 * How much can be entered so that the cash pays for it, with its costs: what "Max" enters, and to what an amount has to be
 * lowered. Only a quote tells the costs, and there is none without an amount. So those of the last one count, and for what it
 * doesn't tell, the highest that are usual. In the units of a review.
 */

const MILLION = 1_000_000n;
const CENT = DOLLAR / 100n;

/** Polymarket takes up to 7.2 % of an amount, and the less of it the dearer a share is. */
const HIGHEST_FEE = 72_000n;
const feeShareAt = (price: number): bigint => BigInt(Math.ceil(Number(HIGHEST_FEE) * (1 - price)));

/** To move cash between the pockets. */
const TRANSFER = 50n * CENT;

/** The fee and what is moved are each rounded up. */
const ROUNDED_UP = 2n * CENT;

interface Cash {
  /** Where the amount is spent. */
  atVenue: bigint;
  /** With the other pocket, if that pays as well. */
  total?: bigint;
}

/** What is known of the costs. `usePredictionPurchase` gives the first two. */
export interface KnownCosts {
  /** Of the last quote for this market and side, whatever its amount was. */
  terms?: PredictionPurchaseTerms | undefined;
  /** An amount that there was too little cash for. */
  refused?: bigint | undefined;
  /** What a share costs on a venue that may take a fee. */
  price?: number | undefined;
}

export function findMostAmount(
  { atVenue, total = atVenue }: Cash,
  { terms, refused, price }: KnownCosts,
): bigint {
  const quoted = terms ? needUnits(terms.requestedNotionalUsd) : 0n;
  const fee = terms ? needUnits(terms.venueFeeReserveUsd) : 0n;
  const transfer = terms?.funding ? mostLostOf(terms.funding) : TRANSFER;
  const usualShare = price === undefined ? 0n : feeShareAt(price);
  const mostOf = (cash: bigint, costs: bigint): bigint => {
    const beyond = cash - quoted - costs;
    if (beyond <= 0n) return cash - costs;
    // Part of what a small amount costs is fixed, and doesn't grow with it.
    const share = quoted > 0n ? smallerOf((costs * MILLION) / quoted + 1n, HIGHEST_FEE) : usualShare;
    return quoted + (beyond * MILLION) / (MILLION + share);
  };
  const alone = mostOf(atVenue, fee + ROUNDED_UP);
  const most = alone + atLeastZero(mostOf(total, fee + transfer + ROUNDED_UP) - alone);
  // It costs more than anybody has told.
  const sure = refused !== undefined && refused <= most ? refused - roomForCosts(refused, DOLLAR) : most;
  return atLeastZero(sure - (sure % CENT));
}

/** Of what is moved, so much may not arrive. */
function mostLostOf({ debitUsd, minimumCreditUsd, impactUsd }: PurchaseFunding): bigint {
  const impact = needUnits(impactUsd);
  return impact + atLeastZero(needUnits(debitUsd) - needUnits(minimumCreditUsd) - impact);
}
