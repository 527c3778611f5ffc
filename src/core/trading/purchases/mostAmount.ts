import { atLeastZero, smallerOf } from '@/core/hyperliquid/cash/usdc';
import type { PredictionPurchaseTerms, PurchaseFunding } from '@/core/predictions/purchases/purchaseRecords';
import { roomForCosts, usualTransferCost } from '@/core/wallet/signing/costRoom';
import { DOLLAR, needUnits } from '../cash/reviewMoney';
import type { RefusedAmounts } from './useRefusedAmounts';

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

/** The fee and what is moved are each rounded up. */
const ROUNDED_UP = 2n * CENT;

interface Cash {
  /** Where the amount is spent. */
  atVenue: bigint;
  /** With the other pocket, if that pays as well. */
  total?: bigint;
}

/** What is known of the costs. `usePredictionPurchase` gives all but the price. */
export interface KnownCosts extends RefusedAmounts {
  /** Of the last quote for this market and side, whatever its amount was. */
  terms?: PredictionPurchaseTerms | undefined;
  /** What a share costs on a venue that may take a fee. */
  price?: number | undefined;
}

export function findMostAmount(
  { atVenue, total = atVenue }: Cash,
  { terms, refused, refusedMove, price }: KnownCosts,
): bigint {
  const quoted = terms ? needUnits(terms.requestedNotionalUsd) : 0n;
  const costs = (terms ? needUnits(terms.venueFeeReserveUsd) : 0n) + ROUNDED_UP;
  const share = quoted > 0n ? shareOf(costs, quoted) : price === undefined ? 0n : feeShareAt(price);
  const mostOf = (cash: bigint): bigint => {
    const beyond = cash - quoted - costs;
    return beyond <= 0n ? cash - costs : quoted + (beyond * MILLION) / (MILLION + share);
  };
  const alone = mostOf(atVenue);
  const withTheRest = mostOf(total - findMoveCost(total - atVenue, terms?.funding));
  // What was too dear for one amount may be worth it for one that is far larger.
  const isTooDear = refusedMove !== undefined && withTheRest < refusedMove * 2n;
  const most = alone + (isTooDear ? 0n : atLeastZero(withTheRest - alone));
  if (refused === undefined || refused - refused / 1000n > most) return toCents(most);
  // It costs more than anybody has told, and hardly less would be refused, too. What lies there already pays without a move.
  const less = refused - roomForCosts(refused, DOLLAR);
  return toCents(alone < refused && alone > less ? alone : less);
}

const toCents = (units: bigint): bigint => atLeastZero(units - (units % CENT));

/** Part of what a small amount costs is fixed, and doesn't grow with it. In millionths. */
const shareOf = (costs: bigint, amount: bigint): bigint =>
  smallerOf((costs * MILLION) / amount + 1n, HIGHEST_FEE);

/** What is lost of all that lies in the other pocket, when it is moved. */
function findMoveCost(elsewhere: bigint, funding: PurchaseFunding | null | undefined): bigint {
  const debit = funding ? needUnits(funding.debitUsd) : 0n;
  if (!funding || debit === 0n) return usualTransferCost(elsewhere, DOLLAR);
  const impact = needUnits(funding.impactUsd);
  const lost = impact + atLeastZero(debit - needUnits(funding.minimumCreditUsd) - impact);
  return lost + (atLeastZero(elsewhere - debit) * shareOf(lost, debit)) / MILLION;
}
