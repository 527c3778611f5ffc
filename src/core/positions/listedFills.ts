import { queryClient } from '@/core/query';
import { LiveUpdates } from '@/core/query/liveUpdates';
import { onSignedOut } from '@/core/signOut';
import type { FillReceipt } from '@/core/trading/orders/unifiedOrder';
import type { ScopedPositionRecord } from './accountScope';
import { SMALLEST_POSITION, withFigures } from './positionRecords';

/**
 * The venue's lists hear of a trade seconds later than whoever has ordered it. Until then, what an order has traded is
 * laid over them, or the shares that were just sold would be offered once more.
 */

interface SentOrder {
  orderId: string;
  accountId: string;
  tokenId: string;
  /** 0 buys, 1 sells. */
  side: 0 | 1;
}

interface Fill extends SentOrder {
  /** As the list had it when the order left. */
  sharesBefore: number;
  shares: number;
  dollars: number | null;
  /** A list has had it. */
  isListed: boolean;
}

/** In a bad moment, the lists take about twenty seconds. */
const fills = new LiveUpdates<Fill>('fills', { lagMs: 30_000 });
const sent = new Map<string, SentOrder & Pick<Fill, 'sharesBefore'>>();
onSignedOut('fills of sent orders', () => sent.clear());

const FAMILY = 'prediction-positions';
type Records = readonly ScopedPositionRecord[];

/** Before an order leaves: a list that comes with its answer may have its trade already. */
export function awaitFill({ orderId, accountId, tokenId, side }: SentOrder): void {
  fills.layOverAnswers(queryClient, FAMILY, (records, updates) =>
    updates.reduce(layFill, records as Records),
  );
  const order = { orderId, accountId, tokenId, side };
  const [held] = queryClient
    .getQueriesData<Records>({ queryKey: [FAMILY] })
    .flatMap(([, records = []]) => records.filter((record) => isTraded(record, order)));
  // Of what was not held, only the list knows the names.
  if (held?.size) sent.set(orderId, { ...order, sharesBefore: held.size });
}

/** Takes what is known of an awaited fill into the lists. It counts once. */
export function listFill(orderId: string, receipt: FillReceipt | undefined): void {
  const order = sent.get(orderId);
  if (!order || !receipt) return;
  sent.delete(orderId);
  const { filledShares: shares, filledNotionalUsd: dollars } = receipt;
  if (!shares) return;
  const fill: Fill = { ...order, shares, dollars, isListed: false };
  fills.tell(orderId, fill);
  for (const query of queryClient.getQueryCache().findAll({ queryKey: [FAMILY] })) {
    const records = query.state.data as Records | undefined;
    const data = records && layFill(records, fill);
    // It leaves to the venue's own answers to say how old the list is.
    if (data !== records) query.setState({ data });
  }
}

const isTraded = ({ tokenId, __predictionAccount: holder }: ScopedPositionRecord, order: SentOrder) =>
  tokenId === order.tokenId && holder.accountId === order.accountId;

/** Of what an earlier order has bought, a fee can have left a little less than was filled. */
const MOST_FEE = 0.1;

function layFill(records: Records, fill: Fill): Records {
  // A list of another account says nothing.
  if (!records.some(({ __predictionAccount: holder }) => holder.accountId === fill.accountId)) return records;
  const held = records.find((record) => isTraded(record, fill));
  if (Math.abs((held?.size ?? 0) - fill.sharesBefore) > fill.shares * MOST_FEE) fill.isListed = true;
  if (!held || fill.isListed) return records;
  return records.flatMap((record) => (record === held ? (withFill(held, fill) ?? []) : record));
}

function withFill(held: ScopedPositionRecord, { side, shares, dollars }: Fill) {
  const { size: before = 0, initialValue } = held;
  const size = Number((side === 1 ? before - shares : before + shares).toFixed(6));
  if (size < SMALLEST_POSITION) return undefined;
  const paid =
    side === 1 || initialValue === undefined || dollars === null
      ? { initialValue: undefined }
      : { initialValue: initialValue + dollars, avgPrice: undefined };
  // What follows from the shares is worked out anew.
  return { ...held, ...withFigures({ ...held, ...paid, size, value: undefined, pnl: undefined }) };
}
