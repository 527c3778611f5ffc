/** Picks the outcome trades out of an account's orders and fills, and flattens them for lists. Not for signing. */
import { isRecord, type UnknownRecord } from '@/core/records';
import type { Hip4Side } from '../outcomes/codec';
import { fieldsOf, getHip4AssetIdentityFromOrder, type OrderSide, withNestedOrder } from './orderRecords';

interface Hip4Activity {
  id: string;
  oid: number | null;
  outcomeId: number;
  outcomeSide: Hip4Side;
  orderSide: OrderSide;
  /** NaN when unknown. */
  price: number;
  timestamp: number | null;
  coin: string;
  assetId: number;
  raw: UnknownRecord;
}

interface Hip4Order extends Hip4Activity {
  cloid: string | null;
  originalSize: number;
  remainingSize: number;
  notional: number;
}

export interface NormalizedHip4OpenOrder extends Hip4Order {
  status: string;
}

export interface NormalizedHip4HistoricalOrder extends Hip4Order {
  executedSize: number | null;
  status: string | null;
}

export interface NormalizedHip4Fill extends Hip4Activity {
  hash: string | null;
  size: number;
  value: number;
  fee: number | null;
  feeToken: string | null;
}

function readActivity(raw: unknown, sourcesOf: (record: UnknownRecord) => UnknownRecord[]) {
  const identity = getHip4AssetIdentityFromOrder(raw);
  if (!identity || !isRecord(raw)) return null;
  const fields = fieldsOf(sourcesOf(raw));
  const activity: Omit<Hip4Activity, 'id'> = {
    oid: fields.number('orderId'),
    outcomeId: identity.outcomeId,
    outcomeSide: identity.side,
    orderSide: fields.orderSide(),
    price: fields.number('price') ?? Number.NaN,
    timestamp: fields.number('timestamp'),
    coin: identity.coin,
    assetId: identity.assetId,
    raw,
  };
  return { activity, fields };
}

function readOrder(raw: unknown) {
  const read = readActivity(raw, withNestedOrder);
  if (!read) return null;
  const { activity, fields } = read;
  const originalSize = fields.number('originalSize') ?? 0;
  const remainingSize = fields.number('remainingSize') ?? 0;
  const order = {
    ...activity,
    cloid: fields.text('clientOrderId'),
    originalSize,
    remainingSize,
    notional: activity.price * (remainingSize || originalSize),
    status: fieldsOf([activity.raw]).text('status'),
  };
  return { order, fields };
}

export function normalizeHip4OpenOrder(raw: unknown): NormalizedHip4OpenOrder | null {
  const order = readOrder(raw)?.order;
  if (!order) return null;
  const remainingSize = order.remainingSize || order.originalSize;
  return {
    ...order,
    id: String(order.oid ?? order.cloid ?? `${order.assetId}:${order.price}:${remainingSize}`),
    remainingSize,
    status: order.status ?? 'open',
  };
}

/** One order is listed once for each of its states, so the id takes in everything, and the place in the list. */
export function normalizeHip4HistoricalOrder(
  raw: unknown,
  position = 0,
): NormalizedHip4HistoricalOrder | null {
  const read = readOrder(raw);
  if (!read) return null;
  const { order, fields } = read;
  const executedSize = fields.number('executedSize');
  const id = [
    order.oid ?? order.cloid ?? order.assetId,
    order.status ?? 'historical',
    order.timestamp ?? 'no-time',
    order.outcomeSide,
    order.orderSide,
    order.price,
    order.originalSize,
    order.remainingSize,
    executedSize ?? 'no-exec',
    position,
  ].join(':');
  return { ...order, id, executedSize };
}

/** None without its price and its size: what was bought or sold for nothing would be a gift or a loss. */
export function normalizeHip4UserFill(raw: unknown): NormalizedHip4Fill | null {
  const read = readActivity(raw, (record) => [record]);
  if (!read) return null;
  const { activity, fields } = read;
  const { oid, assetId, price } = activity;
  const hash = fields.text('hash');
  const size = fields.number('originalSize');
  if (size === null || Number.isNaN(price)) return null;
  return {
    ...activity,
    // The fills of one order share their hash.
    id: String(fields.text('tradeId') ?? hash ?? oid ?? `${assetId}:${price}:${size}`),
    hash,
    size,
    value: price * size,
    fee: fields.number('fee'),
    feeToken: fields.text('feeToken'),
  };
}

export interface Hip4OutcomeFilter {
  outcomeIds: readonly number[];
  side?: Hip4Side;
}

const filterWith =
  <Entry extends Hip4Activity>(normalize: (raw: unknown, position: number) => Entry | null) =>
  (records: readonly unknown[] | null | undefined, { outcomeIds, side }: Hip4OutcomeFilter): Entry[] =>
    (records ?? [])
      .flatMap((record, position) => normalize(record, position) ?? [])
      .filter((entry) => outcomeIds.includes(entry.outcomeId) && (!side || entry.outcomeSide === side));

export const filterHip4OpenOrders = filterWith(normalizeHip4OpenOrder);
export const filterHip4UserFills = filterWith(normalizeHip4UserFill);
export const filterHip4HistoricalOrders = filterWith(normalizeHip4HistoricalOrder);
