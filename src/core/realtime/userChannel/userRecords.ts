import * as v from 'valibot';
import { AnyText, anyItems, FilledText, maybe } from '@/core/schemas';

const NumberOrText = v.union([v.string(), v.number()]);
/** A decimal number as it was written; none when the venue says nothing of it. */
const Decimal = maybe(v.pipe(NumberOrText, v.transform(String)));

/** What a trade and an order both say. */
const common = {
  id: FilledText,
  /** The condition id. */
  market: AnyText,
  side: AnyText,
  price: Decimal,
  outcome: AnyText,
  owner: AnyText,
  timestamp: maybe(NumberOrText),
};

const MakerOrder = v.pipe(
  v.object({
    asset_id: AnyText,
    /** Whose order it was. */
    maker_address: AnyText,
    matched_amount: Decimal,
    order_id: AnyText,
    outcome: AnyText,
    owner: AnyText,
    price: Decimal,
  }),
  v.transform(({ asset_id, maker_address, matched_amount, order_id, ...order }) => ({
    ...order,
    assetId: asset_id,
    makerAddress: maker_address,
    matchedAmount: matched_amount,
    orderId: order_id,
  })),
);

/** One trade of a prediction account, as the venue tells it. */
export const PolymarketUserTrade = v.pipe(
  v.object({
    ...common,
    /** The outcome token. */
    asset_id: FilledText,
    size: Decimal,
    /** "MATCHED", "MINED", "CONFIRMED", "RETRYING" or "FAILED"; others may come. */
    status: AnyText,
    trade_owner: AnyText,
    /** What the account was in it: "TAKER" or "MAKER". */
    trader_side: AnyText,
    taker_order_id: AnyText,
    maker_orders: anyItems(MakerOrder),
  }),
  v.transform(({ asset_id, trade_owner, trader_side, taker_order_id, maker_orders, ...trade }) => ({
    ...trade,
    assetId: asset_id,
    tradeOwner: trade_owner,
    traderSide: trader_side,
    takerOrderId: taker_order_id,
    makerOrders: maker_orders,
  })),
);
export type PolymarketUserTrade = v.InferOutput<typeof PolymarketUserTrade>;

/** One change of an order of a prediction account. */
export const PolymarketUserOrder = v.pipe(
  v.object({
    ...common,
    asset_id: AnyText,
    original_size: Decimal,
    size_matched: Decimal,
    order_owner: AnyText,
    /** "PLACEMENT", "UPDATE" or "CANCELLATION"; others may come. */
    type: AnyText,
    associate_trades: v.optional(v.unknown()),
  }),
  v.transform(({ asset_id, original_size, size_matched, order_owner, associate_trades, ...order }) => ({
    ...order,
    assetId: asset_id,
    originalSize: original_size,
    sizeMatched: size_matched,
    orderOwner: order_owner,
    associateTrades: associate_trades,
  })),
);
export type PolymarketUserOrder = v.InferOutput<typeof PolymarketUserOrder>;
