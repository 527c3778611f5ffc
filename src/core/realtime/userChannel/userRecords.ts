import { isRecord, type UnknownRecord } from '@/core/records';

/** One trade of a prediction account, as the venue tells it. Values stay as they were received. */
export interface PolymarketUserTrade {
  id: string;
  /** The outcome token. */
  assetId: string;
  /** The condition id. */
  market: string;
  side: string;
  price: string;
  size: string;
  /** "MATCHED", "MINED", "CONFIRMED", "RETRYING" or "FAILED"; others may come. */
  status: string;
  timestamp: string | number;
  outcome: string;
  owner: string;
  tradeOwner: string;
  takerOrderId: string;
  makerOrders: {
    assetId: string;
    matchedAmount: string;
    orderId: string;
    outcome: string;
    owner: string;
    price: string;
  }[];
}

/** One change of an order of a prediction account. */
export interface PolymarketUserOrder {
  id: string;
  assetId: string;
  market: string;
  side: string;
  price: string;
  originalSize: string;
  sizeMatched: string;
  outcome: string;
  owner: string;
  orderOwner: string;
  timestamp: string | number;
  /** "PLACEMENT", "UPDATE" or "CANCELLATION"; others may come. */
  type: string;
  associateTrades: unknown;
}

/** Renames the fields of a trade message's `data`; a missing one stays missing. */
export function mapPolymarketUserTrade(data: UnknownRecord): PolymarketUserTrade {
  const makerOrders = Array.isArray(data.maker_orders) ? data.maker_orders.filter(isRecord) : [];
  return {
    id: data.id,
    assetId: data.asset_id,
    market: data.market,
    side: data.side,
    price: data.price,
    size: data.size,
    status: data.status,
    timestamp: data.timestamp,
    outcome: data.outcome,
    owner: data.owner,
    tradeOwner: data.trade_owner,
    takerOrderId: data.taker_order_id,
    makerOrders: makerOrders.map((order) => ({
      assetId: order.asset_id,
      matchedAmount: order.matched_amount,
      orderId: order.order_id,
      outcome: order.outcome,
      owner: order.owner,
      price: order.price,
    })),
  } as PolymarketUserTrade;
}

/** Renames the fields of an order message's `data`; a missing one stays missing. */
export function mapPolymarketUserOrder(data: UnknownRecord): PolymarketUserOrder {
  return {
    id: data.id,
    assetId: data.asset_id,
    market: data.market,
    side: data.side,
    price: data.price,
    originalSize: data.original_size,
    sizeMatched: data.size_matched,
    outcome: data.outcome,
    owner: data.owner,
    orderOwner: data.order_owner,
    timestamp: data.timestamp,
    type: data.type,
    associateTrades: data.associate_trades,
  } as PolymarketUserOrder;
}
