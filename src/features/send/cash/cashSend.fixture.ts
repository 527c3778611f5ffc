import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { steerHabits } from '@sandbox/world/money/habits.ts';
import { cashOf } from '@sandbox/world/money/pockets.ts';
import { startFastClock } from '@test/clock';
import { renderAppHook } from '@test/renderAppHook';
import type { TestAppOptions } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { clearBridge } from '@/features/transfers/bridge/bridgeStatusStore';
import { isRelayQuoteFresh } from '@/features/transfers/relay/checkRelayQuote';
import { useSendFlowStore } from '../sendFlowStore';
import { useCashReviewStep } from './useCashReviewStep';

export const FRIEND = '0xAb5801a7D398351b8bE11C439e05C5B3259aeC9B';

/** Puts the flow at the review of a send to FRIEND on Base. */
export function enterCashSend(amountUsd = '25'): void {
  const flow = useSendFlowStore.getState();
  flow.initSession({
    source: 'cash',
    token: null,
    chain: null,
    senderAddress: null,
    enableTokenSelection: true,
  });
  flow.setRecipient({
    address: FRIEND,
    label: 'maya.nuvra',
    status: 'resolved_username',
    chain: 'base',
    kind: 'username',
    destinationAddresses: { eip155: FRIEND },
  });
  flow.setDeliveryNetwork('base', null, FRIEND);
  flow.setAmountStr(amountUsd);
  flow.setStep('review');
}

/** Somebody who reviews a send of $25, with the app's live socket open. */
export async function startCashSend(options: TestAppOptions = {}) {
  const clock = startFastClock();
  const sdkBefore = secureCoreService.getSDK();
  const watch = () => {
    const review = useCashReviewStep();
    return { review, flow: useSendFlowStore() };
  };
  const app = await renderAppHook(watch, { sockets: true, ...options });
  const { sandbox, person } = app;
  // What leaves and arrives is compared to the last unit.
  steerHabits(sandbox, []);
  let view: Pick<typeof app, 'result' | 'unmount'> = app;
  await waitFor(() => expect(secureCoreService.getSDK()).not.toBe(sdkBefore));
  act(() => enterCashSend());
  const now = () => view.result.current;
  const cashBefore = cashOf(sandbox, person.id).polymarket.total;
  return {
    ...app,
    sandbox,
    person,
    clock,
    now,
    /** What has left the person's cash, in base units. */
    paid: () => cashBefore - cashOf(sandbox, person.id).polymarket.total,
    received: () => balanceOf(sandbox, 'base', FRIEND, tokenBySymbol('base', 'USDC').asset),
    untilReady: () =>
      waitFor(
        () => {
          const { canConfirm, quote } = now().review;
          expect(canConfirm && quote.quote && isRelayQuoteFresh(quote.quote)).toBe(true);
        },
        { timeout: 30_000 },
      ),
    reach: (status: string) =>
      waitFor(() => expect(now().review.execution.status).toBe(status), { timeout: 30_000 }),
    /** Enters the same once more on a new screen, as after a restart of the app. */
    async restart({ isSameRun = false } = {}) {
      view.unmount();
      if (!isSameRun) clearBridge();
      view = await renderAppHook(watch);
      act(() => enterCashSend());
    },
    /** Slides, and does not wait for the end. */
    confirm: () => act(() => void now().review.handleConfirm()),
  };
}
