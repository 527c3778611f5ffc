import type { OwnPart } from '@/core/realtime/userChannel/ownPart';
import type { PolymarketUserTrade } from '@/core/realtime/userChannel/userRecords';

type News = Pick<PolymarketUserTrade, 'id' | 'status'>;

interface ToldTrade extends OwnPart {
  status: string;
  at: number;
}

/** What an order trades later is news of its own. */
const TOGETHER_MS = 30_000;
const STAGES: Readonly<Partial<Record<string, number>>> = { MATCHED: 1, CONFIRMED: 3, FAILED: 3 };
const stageOf = (status: string) => STAGES[status] ?? 2;

const told = new Map<string, ToldTrade>();

/**
 * Notes how far a trade has come. Returns what all trades of its order that have come as far make together: one order is
 * mostly filled by several. Nothing for news that come after later ones.
 */
export function noteProgress({ id, status }: News, own: OwnPart, now: number): OwnPart | undefined {
  for (const [key, { at }] of told) if (now - at >= TOGETHER_MS) told.delete(key);
  const before = told.get(id);
  if (before && stageOf(status) < stageOf(before.status)) return undefined;
  told.set(id, { ...own, status, at: now });
  const parts = [...told.values()].filter(
    (one) => own.orderId && one.orderId === own.orderId && one.status === status,
  );
  return parts.length < 2 ? own : { ...own, ...addUp(parts) };
}

function addUp(parts: readonly OwnPart[]): Pick<OwnPart, 'size' | 'price'> {
  const shares = parts.reduce((sum, { size }) => sum + Number(size), 0);
  const paid = parts.reduce((sum, { size, price }) => sum + Number(size) * Number(price), 0);
  return { size: String(shares), price: String(paid / shares) };
}
