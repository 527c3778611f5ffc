import * as v from 'valibot';
import { FilledText, validItems } from '@/core/schemas';
import type { DepositIntent } from '@/core/sdk/funding/depositIntent';
import { serverNow } from '@/core/serverClock';
import { createDeviceStore } from '@/core/stores/createStore';
import { receiptTime } from './depositReceipts';
import { isPassiveStatusProvider } from './receiptTexts';

const MINUTE_MS = 60_000;

/** By how long ago the address was last shown. The longer nothing has come, the less often somebody looks. */
const PAUSES: readonly (readonly [until: number, pause: number])[] = [
  [10 * MINUTE_MS, MINUTE_MS / 2],
  [3 * 60 * MINUTE_MS, 2 * MINUTE_MS],
  // Addresses never end by themselves.
  [30 * 24 * 60 * MINUTE_MS, 15 * MINUTE_MS],
];

const MOST_AWAITED = 5;

const AwaitedDeposit = v.object({
  intentId: FilledText,
  userId: FilledText,
  destination: FilledText,
  /** Several intents can share one address. */
  route: FilledText,
  firstShownAt: v.number(),
  shownAt: v.number(),
});

/** An address that somebody was shown, and may have paid into since. */
export type AwaitedDeposit = v.InferOutput<typeof AwaitedDeposit>;

/** It outlasts a sign-out, as the money on its way does. */
export const useAwaitedDepositStore = createDeviceStore<{ awaited: readonly AwaitedDeposit[] }>(
  () => ({ awaited: [] }),
  {
    name: 'nuvra-awaited-deposits',
    pick: ({ awaited }) => ({ awaited }),
    schema: v.object({ awaited: validItems(AwaitedDeposit) }),
  },
);

/** From now on the app asks about this address by itself. One that nobody watches tells nothing. */
export function awaitDeposit({ id, userId, destination, routeId, provider }: DepositIntent): void {
  if (isPassiveStatusProvider(provider)) return;
  const route = routeId || id;
  const shownAt = serverNow();
  useAwaitedDepositStore.setState(({ awaited }) => {
    const before = awaited.find((one) => one.route === route);
    const firstShownAt = before?.firstShownAt ?? shownAt;
    const others = awaited.filter((one) => one !== before);
    const shown = { intentId: id, userId, destination, route, firstShownAt, shownAt };
    return { awaited: [shown, ...others].slice(0, MOST_AWAITED) };
  });
}

/** How long to wait until the next look, or false once nothing is expected any more. */
export function getAwaitingPause({ shownAt }: AwaitedDeposit, now = serverNow()): number | false {
  const age = now - shownAt;
  return PAUSES.find(([until]) => age < until)?.[1] ?? false;
}

/** Whether the person waits to hear how this deposit ends, however long the app was closed meanwhile. */
export const isAwaited = (deposit: DepositIntent): boolean =>
  useAwaitedDepositStore
    .getState()
    .awaited.some(
      ({ userId, route, firstShownAt }) =>
        userId === deposit.userId && route === deposit.routeId && receiptTime(deposit) >= firstShownAt,
    );
