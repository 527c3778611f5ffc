import { givePosition } from '@sandbox/testing/givePosition.ts';
import { giveCombo } from '@sandbox/world/venue/heldCombos.ts';
import { givePastCalls } from '@sandbox/world/venue/pastCalls.ts';
import { linkAccounts } from '@test/linkedAccounts';
import { renderAppHook } from '@test/renderAppHook';
import { startTestApp } from '@test/testApp';
import { act, waitFor } from '@testing-library/react';
import { useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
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
