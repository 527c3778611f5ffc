/*
 * Gives tests a person in the sandbox who holds a combo of three picks, with the sale hook mounted
 * on it, and helpers to press, look and measure. The order of the setup matters: the app is
 * rendered first because sandbox and person come from it, then steering and toasts are put in
 * place, and the combo is given before the hook opens on it. The helpers share `opened`, which
 * `reopenSheet` swaps for a new mount.
 */
import { steerHabits } from '@sandbox/world/money/habits.ts';
import { steerMoney } from '@sandbox/world/money/steering.ts';
import { balanceOfCombo, combosOf, giveCombo } from '@sandbox/world/venue/heldCombos.ts';
import { venueCashOf } from '@sandbox/world/venue/venueAccount.ts';
import { startFastClock } from '@test/clock';
import { linkAccounts } from '@test/linkedAccounts';
import { renderAppHook } from '@test/renderAppHook';
import { act, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { provideToasts, type Toasts } from '@/core/toasts';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import type { ComboExecution } from '../execution/comboExecution';
import { comboExecutionQueryKey } from '../execution/comboRfq';
import { useComboSaleStore } from './comboSales';
import { getSaleKey } from './openComboSale';
import type { SoldCombo } from './sellCombo';
import { useComboSale } from './useComboSale';

/**
 * The `$` keeps quote requests apart from the longer paths below them: `combos/executions` counts
 * here, `combos/executions/x/cancel` only under `CANCEL`.
 */
const QUOTE = /combos\/(executions|rfqs)$/;
const SIGNATURE = /combos\/\w+\/[^/]+\/signature$/;
const CANCEL = /combos\/\w+\/[^/]+\/cancel$/;

/** Somebody who holds 20 shares of a combo, in their managed or a linked account, and has opened its sale. */
export async function startSale(overrides: Partial<SoldCombo> = {}, kind: 'managed' | 'linked' = 'managed') {
  const clock = startFastClock();
  const sdkBefore = secureCoreService.getSDK();
  const app = await renderAppHook(() => undefined);
  // Compared by identity: the setup goes on only once the render has put another SDK in place of
  // the earlier one.
  await waitFor(() => expect(secureCoreService.getSDK()).not.toBe(sdkBefore));
  const { sandbox, person } = app;
  steerMoney(sandbox, { stageMs: 0, quoteMs: 60_000 });
  steerHabits(sandbox, []);
  const toasts = { success: jest.fn(), error: jest.fn(), info: jest.fn() } satisfies Toasts;
  provideToasts(toasts);
  const [linked] = kind === 'linked' ? await linkAccounts(app) : [];
  // Cash and shares are read by holder, so a linked sale is measured on the linked account and not
  // on the person.
  const holder = linked?.holder ?? person.id;
  const combo = giveCombo(sandbox, holder, { picks: 3, shares: 20 });
  const sold: SoldCombo = {
    comboPositionId: combo.positionId,
    linkedAccountId: linked?.accountId,
    legPositionIds: combo.legs.map(({ positionId }) => positionId),
    sharesBalance: '20',
    comboSide: 'YES',
    ...overrides,
  };
  const openSheet = () => renderAppHook(() => useComboSale(sold));
  let opened = await openSheet();
  // Reads `opened` at each call, so it also follows the sheet after `reopenSheet`.
  const sale = () => opened.result.current;
  const press = () => act(() => sale().confirm());
  // Spied on only after the sheet is open, so that requests of the setup stay out of `writes`.
  const sent = jest.spyOn(sandbox, 'fetch');
  const before = venueCashOf(sandbox, holder).total;
  return {
    app,
    clock,
    sandbox,
    toasts,
    combo,
    sold,
    onSold: toasts.success,
    sale,
    press,
    earned: () => venueCashOf(sandbox, holder).total - before,
    sharesLeft: () => combosOf(sandbox, holder).map((one) => balanceOfCombo(one).shares),
    /** Requests for quote, signatures and cancellations that went out. */
    writes: () =>
      [QUOTE, SIGNATURE, CANCEL].map(
        (path) => sent.mock.calls.filter(([request]) => path.test((request as Request).url)).length,
      ),
    /** Gives what it brings, of which the sheet shows the least that is agreed to. */
    async getQuote() {
      await press();
      await waitFor(() => expect(sale().areLeastProceeds).toBe(true));
      const { executionId = '' } = useComboSaleStore.getState().pending[getSaleKey(sold)] ?? {};
      const key = comboExecutionQueryKey(executionId, linked?.accountId);
      const { payoutUsd } = queryClient.getQueryData<ComboExecution>(key) ?? {};
      // The sheet names 99% of the quoted payout: a quote of 10 dollars shows 9.9. Without a
      // pending sale the payout is missing, and the NaN that follows fails here.
      expect(Number(sale().proceeds)).toBeCloseTo(Number(payoutUsd) * 0.99, 5);
      // In millionths of a dollar: a payout of "12.5" gives 12500000n.
      return BigInt(Math.round(Number(payoutUsd) * 1e6));
    },
    async reopenSheet() {
      // Unmounting clears the shown problem, while the pending sale stays, since it lives in the
      // store and not in the hook.
      opened.unmount();
      opened = await openSheet();
    },
    look: () => act(() => queryClient.refetchQueries({ queryKey: ['prediction-combos', 'execution'] })),
  };
}
