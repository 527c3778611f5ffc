import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { type Arrangement, arrangeAccount } from '@sandbox/world/hyperliquid/arrange.ts';
import { type Habit, steerHabits } from '@sandbox/world/money/habits.ts';
import { cashOf } from '@sandbox/world/money/pockets.ts';
import { startFastClock } from '@test/clock';
import { closeApp } from '@test/closeApp';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { useWithdrawForm, type WithdrawRequest } from './useWithdrawForm';

const SLOW = { timeout: 9000 };
const USDC = tokenBySymbol('base', 'USDC').asset;

/** Somebody with cash on the withdraw sheet, with the app's live socket open, and a bridge that has these habits alone. */
export async function startWithdrawing(
  request: WithdrawRequest = {},
  exchange: Arrangement = {},
  habits: readonly Habit[] = [],
) {
  const clock = startFastClock();
  const { sandbox, person, signIn, signOut } = await startTestApp({ sockets: true });
  steerHabits(sandbox, habits);
  arrangeAccount(sandbox, person.evm, { abstraction: 'default', ...exchange });
  const sdkBefore = secureCoreService.getSDK();
  const watch = () => useWithdrawForm(request);
  const app = await renderAppHook(watch);
  let view: Pick<typeof app, 'result' | 'unmount'> = app;
  await waitFor(() => expect(secureCoreService.getSDK() === sdkBefore).toBe(false));
  const now = () => view.result.current;
  const cash = () => {
    const { polymarket, hyperliquid } = cashOf(sandbox, person.id);
    return { polymarket: polymarket.total, hyperliquid: hyperliquid.total };
  };
  const received = () => balanceOf(sandbox, 'base', person.evm, USDC);
  return {
    ...app,
    sandbox,
    person,
    signIn,
    signOut,
    clock,
    now,
    cash,
    received,
    async review(amount: string) {
      await waitFor(() => expect(now().balance.trading).toBeGreaterThan(0), SLOW);
      act(() => now().enterAmount(amount));
      await act(() => now().review());
      return now().flow.quote;
    },
    /** Slides, and does not wait for the end. */
    confirm: () => act(() => void now().flow.executeBridge()),
    reach: (state: string) => waitFor(() => expect(now().flow.submitted?.state).toBe(state), SLOW),
    /** Leaves the screen, and opens another one. */
    async reopen() {
      view.unmount();
      view = await renderAppHook(watch);
    },
    /** The app is closed in the middle of everything. Meanwhile time passes. */
    async restart(whileClosed: () => unknown = () => undefined) {
      await closeApp(app, whileClosed);
      view = await renderAppHook(watch);
    },
  };
}
