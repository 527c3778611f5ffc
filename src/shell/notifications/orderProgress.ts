import type { OwnPart } from '@/core/realtime/userChannel/ownPart';
import type { PolymarketUserTrade } from '@/core/realtime/userChannel/userRecords';

type News = Pick<PolymarketUserTrade, 'id' | 'status'>;

interface ToldTrade extends OwnPart {
  status: string;
  at: number;
}

/** What an order trades later is news of its own. */
const TOGETHER_MS = 30_000;
const STAGES: Readonly<Partial<Record<string, number>>> = { MATCHED: 1, FAILED: 3, CONFIRMED: 4 };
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

/** The venue tries a failed trade again, and tells its news in any order: what is confirmed has not failed. */
const FAILURE_STANDS_AFTER_MS = 60_000;

const confirmed = new Set<string>();
const failures = new Map<string, ReturnType<typeof setTimeout>>();

/** Also of a trade that somebody else tells of. */
export function noteConfirmed(tradeId: string): void {
  confirmed.add(tradeId);
  clearTimeout(failures.get(tradeId));
  failures.delete(tradeId);
}

export function onceFailureStands(tradeId: string, tell: () => void): void {
  if (confirmed.has(tradeId) || failures.has(tradeId)) return;
  const timer = setTimeout(() => {
    failures.delete(tradeId);
    tell();
  }, FAILURE_STANDS_AFTER_MS);
  failures.set(tradeId, timer);
}

/** For when no more is heard: what failed may be confirmed without a word. */
export function forgetFailures(): void {
  for (const timer of failures.values()) clearTimeout(timer);
  failures.clear();
}

function addUp(parts: readonly OwnPart[]): Pick<OwnPart, 'size' | 'price'> {
  const shares = parts.reduce((sum, { size }) => sum + Number(size), 0);
  const paid = parts.reduce((sum, { size, price }) => sum + Number(size) * Number(price), 0);
  return { size: String(shares), price: String(paid / shares) };
}
