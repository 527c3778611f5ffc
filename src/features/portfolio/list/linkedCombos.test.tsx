import { givePosition } from '@sandbox/testing/givePosition.ts';
import { settleMarket } from '@sandbox/world/markets/world.ts';
import { cashInCombo, giveCombo } from '@sandbox/world/venue/heldCombos.ts';
import { LISTED_AFTER_MS } from '@sandbox/world/venue/listings.ts';
import { givePastCalls } from '@sandbox/world/venue/pastCalls.ts';
import { linkAccounts } from '@test/linkedAccounts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { getActivitySubline } from '@/features/positions/history/activityModel';
import { useHip4UserHistory } from '../hip4History/useHip4UserHistory';
import { useActivityHistory } from './useActivityHistory';
import { useHoldings } from './useHoldings';
import { usePortfolioScope } from './usePortfolioScope';

test('the portfolio of an account lists its own combos, and what was done with them', async () => {
  const app = await startTestApp();
  const { sandbox, person } = app;
  const [linked] = await linkAccounts(app);
  const own = giveCombo(sandbox, person.id, { picks: 2 }).positionId;
  const others = giveCombo(sandbox, linked.holder, { picks: 3 }).positionId;
  const { result } = await renderAppHook(() => {
    const scope = usePortfolioScope('all');
    const { positions } = useHoldings(scope, true, 'positions');
    const { entries } = useActivityHistory(scope, useHip4UserHistory([], { enabled: false }), true);
    return { combos: positions.filter(({ isCombo }) => isCombo), entries };
  });
  const { selectTradingAccount, useMpcForTrading } = useLinkedPredictionAccountStore.getState();
  const shows = (...ids: string[]) =>
    waitFor(() => {
      expect(result.current.combos.map(({ comboPositionId }) => comboPositionId)).toEqual(ids);
      expect(result.current.entries).toHaveLength(ids.length);
    });
  await shows(own);
  // As after choosing it for a purchase.
  act(() => selectTradingAccount(linked));
  await shows(others);
  expect(result.current.combos[0]?.predictionAccount).toMatchObject({ accountId: linked.accountId });
  act(useMpcForTrading);
  await shows(own);
});

test('a combo that was lost is told as lost when its first pick was, and one that was sold before is not', async () => {
  const { sandbox, person } = await startTestApp();
  const combo = giveCombo(sandbox, person.id, { picks: 2 });
  const sold = giveCombo(sandbox, person.id, { picks: 3, shares: 5 });
  const at = sandbox.now() - LISTED_AFTER_MS;
  cashInCombo(sandbox, sold, { kind: 'SELL', shares: 5_000_000n, dollars: 1_000_000n, at });
  const [leg] = combo.legs;
  if (leg) settleMarket(sandbox, leg.market, leg.outcome === 0 ? 1 : 0);
  const { result } = await renderAppHook(() =>
    useActivityHistory(usePortfolioScope('all'), useHip4UserHistory([]), true),
  );
  const lines = () => result.current.entries.map((entry) => getActivitySubline(entry)).sort();
  await waitFor(() => expect(lines()).toEqual(['Bought Combo', 'Bought Combo', 'Combo lost', 'Sold Combo']));
  const lost = result.current.entries.find(({ action }) => action === 'Lost');
  expect(Math.abs((lost?.timestamp ?? 0) - sandbox.now())).toBeLessThan(60_000);
  // Its month has no result of it: those of combos that have won are not known either.
  expect(result.current.month?.result).toEqual({ pnl: 0, count: 0 });
});

test('a month is chosen for an account in which something happened then', async () => {
  const app = await startTestApp();
  const [linked] = await linkAccounts(app);
  givePastCalls(app.sandbox, app.person.id, 12);
  givePosition(app.sandbox, linked.holder);
  const { result } = await renderAppHook(() =>
    useActivityHistory(usePortfolioScope('all'), useHip4UserHistory([]), true),
  );
  const month = () => result.current.month;
  await waitFor(() => expect(month()?.all.length).toBeGreaterThan(2));
  const [latest, earlier = 0] = month()?.all ?? [];
  act(() => month()?.choose(earlier));
  expect(month()?.start).toBe(earlier);
  act(() => useLinkedPredictionAccountStore.getState().selectPortfolio(linked.accountId));
  await waitFor(() => expect(month()).toMatchObject({ start: latest, all: [latest] }));
});
