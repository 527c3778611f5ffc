import * as v from 'valibot';
import { POLYGON_STABLECOIN_DECIMALS } from '@/core/chains/polygonTokens';
import type { PredictionOrder } from '@/core/markets/account/openOrders';
import { findVenueMarkets, type VenueMarket } from '@/core/markets/venueMarkets';
import type { RestingOrder } from '@/core/positions/freshTrades';
import { Figure, FigureOrZero, IdText, KnownFigure, knownItems, listAnswer, maybe } from '@/core/schemas';
import { readStandingWord } from './unifiedOrder';

const MaybeText = maybe(v.string());

/** An order as the backend lists it, for the managed account and for linked ones. */
const VenueOrder = v.object({
  orderId: v.pipe(v.string(), v.nonEmpty()),
  status: MaybeText,
  marketId: maybe(IdText),
  marketTitle: MaybeText,
  tokenId: MaybeText,
  outcome: MaybeText,
  outcomeIndex: Figure,
  side: v.union([v.string(), v.number()]),
  price: KnownFigure,
  originalShares: KnownFigure,
  matchedShares: v.nullish(KnownFigure, 0),
  orderType: MaybeText,
  createdAt: MaybeText,
  expiresAt: MaybeText,
});

const OrderList = listAnswer(knownItems(VenueOrder));

const MATCHED_STATUSES = ['MATCHED', 'MINED', 'CONFIRMED'];

export interface FinalOrderStatus {
  status: 'cancelled' | 'filled';
  filledSize: number;
}

const OrderStanding = v.object({
  orderId: MaybeText,
  status: MaybeText,
  originalShares: FigureOrZero,
  matchedShares: FigureOrZero,
});

function finalStatusOf({ status, originalShares, matchedShares }: v.InferOutput<typeof OrderStanding>) {
  const word = readStandingWord(status);
  if (word === 'CANCELLED') return 'cancelled';
  return MATCHED_STATUSES.includes(word) && originalShares > 0 && matchedShares >= originalShares
    ? 'filled'
    : null;
}

/** How an order has ended; null while it hasn't, or when the answer can't be read. */
export function readFinalOrderStatus(answer: unknown, orderId: string): FinalOrderStatus | null {
  const read = v.safeParse(OrderStanding, answer);
  if (!read.success) return null;
  if (read.output.orderId !== orderId) throw new Error('Order status identity mismatch');
  const status = finalStatusOf(read.output);
  return status && { status, filledSize: read.output.matchedShares };
}

/** The rows of an order list. One that can't be read is left out; what is no list fails: orders hold money back. */
export async function readOrderRows(answer: unknown): Promise<PredictionOrder[]> {
  const orders = v.parse(OrderList, answer);
  const marketOf = await findVenueMarkets(orders.filter(isUnnamed).map(conditionOf));
  return orders.map((order) => toPredictionOrder(withNames(order, marketOf(conditionOf(order)))));
}

/** Those of an order list that can still trade. */
export const readRestingOrders = (answer: unknown): RestingOrder[] =>
  v.parse(OrderList, answer).flatMap((order) => {
    const { id, price, filledSize: filled, status } = toPredictionOrder(order);
    const { tokenId } = order;
    return tokenId && status === 'open'
      ? { id, tokenId, conditionId: conditionOf(order), price, filled }
      : [];
  });

/** What open buys hold back of an account's cash, in base units. */
export function readCashInOrders(answer: unknown): bigint {
  const orders = v.parse(OrderList, answer).map(toPredictionOrder);
  const held = orders
    .filter(({ side, status }) => side === 'buy' && status === 'open')
    .map(({ price, size, filledSize }) => Number(((size - filledSize) * price * CASH_UNITS).toFixed(3)));
  return held.reduce((sum, units) => sum + BigInt(Math.max(Math.ceil(units), 0)), 0n);
}

const CASH_UNITS = 10 ** POLYGON_STABLECOIN_DECIMALS;

type VenueOrder = v.InferOutput<typeof VenueOrder>;

const conditionOf = ({ marketId = '' }: VenueOrder) => marketId.replace(/^polymarket:/, '');

const isUnnamed = ({ marketTitle, outcome, outcomeIndex }: VenueOrder) =>
  !marketTitle || !outcome || outcomeIndex === undefined;

/** Nobody could tell two orders apart that name neither market nor outcome. */
function withNames(order: VenueOrder, market: VenueMarket | undefined): VenueOrder {
  if (!market || !isUnnamed(order)) return order;
  const { tokenId = '', marketTitle, outcome, outcomeIndex } = order;
  const index = outcomeIndex ?? market.clobTokenIds.indexOf(tokenId);
  return {
    ...order,
    marketTitle: marketTitle || market.question,
    outcome: outcome || market.outcomes[index],
    ...(index >= 0 && { outcomeIndex: index }),
  };
}

function toPredictionOrder(order: VenueOrder): PredictionOrder {
  const { side, outcomeIndex, expiresAt } = order;
  return {
    id: order.orderId,
    platform: 'polymarket',
    // As the rows that the user channel adds.
    marketId: order.marketId ? `polymarket:${conditionOf(order)}` : '',
    marketTitle: order.marketTitle ?? null,
    imageUrl: null,
    side: typeof side === 'string' ? side.toLowerCase() : side === 0 ? 'buy' : 'sell',
    outcome: order.outcome ?? '',
    ...(outcomeIndex !== undefined && { outcomeIndex }),
    price: order.price,
    size: order.originalShares,
    filledSize: order.matchedShares,
    status: finalStatusOf(order) ?? (readStandingWord(order.status) === 'EXPIRED' ? 'expired' : 'open'),
    orderType: order.orderType ?? 'unknown',
    createdAt: order.createdAt ?? '',
    filledAt: null,
    ...(expiresAt && { expiresAt }),
  };
}
