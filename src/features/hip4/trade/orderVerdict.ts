import { loadInfoClient } from '@/core/hyperliquid/loadClients';
import { isRecord, readNumber } from '@/core/records';
import type { WorkOwner } from '@/core/session/owner';
import { randomBytes } from '@/platform/crypto';
import { t } from '@/ui/language';
import { whileOpen } from './openTrades';

/** What has become of an order. */
export type Hip4OrderVerdict =
  { kind: 'filled'; shares: number } | { kind: 'resting' } | { kind: 'refused'; error: string };

interface SentHip4Order {
  user: string;
  clientId: `0x${string}`;
  /** Milliseconds. From then on the exchange refuses the order, if it has not arrived yet. */
  expiresAfter: number;
}

const EXPIRES_IN_MS = 60_000;
/** Until what arrived in the last moment can be looked up. */
const SETTLING_MS = 3000;
const FIRST_PAUSE_MS = 500;
const LONGEST_PAUSE_MS = 4000;

export function nameOrder(user: string): SentHip4Order {
  const hex = Array.from(randomBytes(16), (byte) => byte.toString(16).padStart(2, '0')).join('');
  return { user, clientId: `0x${hex}`, expiresAfter: Date.now() + EXPIRES_IN_MS };
}

/** Reads one status of an order's answer. Undefined when it does not tell how the order ended. */
export function readHip4OrderStatus(status: unknown): Hip4OrderVerdict | undefined {
  if (!isRecord(status)) return undefined;
  if ('error' in status) {
    const error = String(status.error ?? '') || t('hip4.order.statusFailed', 'HIP-4 order status failed');
    return { kind: 'refused', error };
  }
  if (isRecord(status.resting)) return { kind: 'resting' };
  const shares = isRecord(status.filled) ? Number(status.filled.totalSz) : Number.NaN;
  return Number.isFinite(shares) ? { kind: 'filled', shares } : undefined;
}

/** Asks the exchange until it knows what has become of the order. Throws when its owner has left. */
export async function lookUpHip4Order(order: SentHip4Order, owner: WorkOwner): Promise<Hip4OrderVerdict> {
  owner.assertCurrent();
  return whileOpen('lost', order, async () => {
    for (let pause = FIRST_PAUSE_MS; ; pause = Math.min(pause * 2, LONGEST_PAUSE_MS)) {
      const verdict = await owner.settle(askExchange(order).catch(() => undefined));
      if (verdict) return verdict;
      await owner.settle(new Promise((resolve) => setTimeout(resolve, pause)));
    }
  });
}

async function askExchange({
  user,
  clientId,
  expiresAfter,
}: SentHip4Order): Promise<Hip4OrderVerdict | undefined> {
  const info = await loadInfoClient();
  const isSettled = Date.now() > expiresAfter + SETTLING_MS;
  const answer = await info.orderStatus({ user, oid: clientId });
  if (answer.status !== 'order') {
    const error = t('hip4.order.notArrived', 'Your order did not reach the exchange. Nothing was traded.');
    // Before that it may still be on its way.
    return isSettled ? { kind: 'refused', error } : undefined;
  }
  const { status, order } = answer.order;
  if (status === 'open') return { kind: 'resting' };
  if (status === 'filled') return { kind: 'filled', shares: Number(order.origSz) };
  // The rest of an immediate order is cancelled, and only the fills tell how much it got.
  const fills = (await info.userFills({ user })).filter(({ cloid }) => cloid === clientId);
  const shares = fills.reduce((sum, { sz }) => sum + (readNumber(Number(sz)) ?? 0), 0);
  if (shares > 0) return { kind: 'filled', shares };
  // They may be listed later than the order's end.
  if (Number(order.sz) < Number(order.origSz) && !isSettled) return undefined;
  const error = t('hip4.order.notFilled', 'Your order was not filled. Nothing was traded.');
  return { kind: 'refused', error };
}
