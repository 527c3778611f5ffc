import * as v from 'valibot';
import { anyRecord, Figure, FilledText, validItems } from '@/core/schemas';
import { serverNow } from '@/core/serverClock';
import { translate } from '@/core/translate';
import { randomBytes } from '@/platform/crypto';
import { FigureText } from '../answers';
import { loadInfoClient } from '../loadClients';

/** An order for an outcome, by the name that it was given here: the exchange can be asked for it without an answer. */
export interface SentHip4Order {
  user: string;
  clientId: `0x${string}`;
  /** Milliseconds. From then on the exchange refuses the order, if it has not arrived yet. */
  expiresAfter: number;
}

/** What has become of an order. */
export type Hip4OrderVerdict =
  | { kind: 'filled'; shares: number }
  | { kind: 'resting' }
  /** Nothing was traded, and nothing will be. */
  | { kind: 'refused'; error: string; isMissing?: boolean };

/** Whatever else the exchange answers says nothing of the order: it is asked again. */
const StatusAnswer = v.variant('status', [
  v.object({ status: v.literal('unknownOid') }),
  v.object({
    status: v.literal('order'),
    order: v.object({ status: FilledText, order: v.object({ sz: Figure, origSz: Figure }) }),
  }),
]);

export const ORDER_EXPIRES_IN_MS = 60_000;
/** By so much the exchange's clock may be behind. */
const CLOCK_SKEW_MS = 60_000;
/** Until what arrived in the last moment can be looked up. */
const SETTLING_MS = 3000;

export function nameOrder(user: string): SentHip4Order {
  const hex = Array.from(randomBytes(16), (byte) => byte.toString(16).padStart(2, '0')).join('');
  return { user, clientId: `0x${hex}`, expiresAfter: serverNow() + ORDER_EXPIRES_IN_MS };
}

/** Whether the exchange has the order, for `findRefused`. */
export async function findHip4Order({ user, clientId }: SentHip4Order): Promise<true | undefined> {
  const info = await loadInfoClient();
  const { status } = v.parse(StatusAnswer, await info.orderStatus({ user, oid: clientId }));
  return status === 'order' || undefined;
}

/** Asks the exchange once. Undefined while its answer does not tell how the order ends; throws without one. */
export async function askForHip4Order(order: SentHip4Order): Promise<Hip4OrderVerdict | undefined> {
  const { user, clientId, expiresAfter } = order;
  const info = await loadInfoClient();
  const isSettled = serverNow() > expiresAfter + SETTLING_MS;
  const answer = v.parse(StatusAnswer, await info.orderStatus({ user, oid: clientId }));
  if (answer.status !== 'order') {
    const error = translate(
      'hip4.order.notArrived',
      'Your order did not reach the exchange. Nothing was traded.',
    );
    // Before that it may still be on its way.
    return isSettled ? { kind: 'refused', error, isMissing: true } : undefined;
  }
  const {
    status,
    order: { sz = 0, origSz },
  } = answer.order;
  if (status === 'open') return { kind: 'resting' };
  // An immediate order is closed as "filled" also when it got only a part, which the fills alone tell.
  const startTime = Math.max(expiresAfter - ORDER_EXPIRES_IN_MS - CLOCK_SKEW_MS, 0);
  const fills = v
    .parse(validItems(anyRecord()), await info.userFillsByTime({ user, startTime }))
    .filter(({ cloid }) => cloid === clientId);
  const shares = fills.reduce((sum, fill) => sum + Number(v.parse(FigureText, fill.sz)), 0);
  if (shares > 0) return { kind: 'filled', shares };
  // They may be listed later than the order's end.
  const hasTraded = status === 'filled' || sz < (origSz ?? Number.POSITIVE_INFINITY);
  if (hasTraded && !isSettled) return undefined;
  if (status === 'filled') return origSz === undefined ? undefined : { kind: 'filled', shares: origSz };
  const error = translate('hip4.order.notFilled', 'Your order was not filled. Nothing was traded.');
  return { kind: 'refused', error };
}
