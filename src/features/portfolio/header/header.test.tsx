import { act, fireEvent, screen, within } from '@testing-library/react';
import { usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { renderSettled } from '@/ui/controls/renderSettled';
import { haptics } from '@/ui/haptics';
import { CashCard } from './CashCard';
import type { ScoreboardListHeaderValue } from './headerRecords';
import { PortfolioPnlChart } from './PortfolioPnlChart';
import { PortfolioValueHero, StickyPortfolioSummary } from './PortfolioValueHero';
import { buildPnlPaths } from './pnlPaths';
import { ScoreboardListHeaderProvider } from './ScoreboardListHeaderProvider';
import { StableScoreboardListHeader } from './StableScoreboardListHeader';

const nothing = () => undefined;
const textOf = (testID: string) => screen.queryByTestId(`portfolio.${testID}`)?.textContent;
const press = (testID: string) => fireEvent.click(screen.getByTestId(`portfolio.${testID}`));

const chart = {
  points: [
    { time: 0, value: 5 },
    { time: 60, value: -0.01 },
  ],
  range: '1W' as const,
  isLoading: false,
  onRangeChange: nothing,
};

const full: ScoreboardListHeaderValue = {
  showTopBar: true,
  profile: { displayName: 'ada', onAvatarPress: nothing },
  accountLabel: 'Polymarket account 2',
  accountNeedsAttention: false,
  isBalanceHidden: false,
  onToggleBalance: nothing,
  totalValue: 120.5,
  totalValueStatus: 'ready',
  delta: 12.5,
  deltaPercent: 3.24,
  deltaLabel: 'past week',
  pnlChart: chart,
  cash: 100,
  cashStatus: 'ready',
  inPlay: 20.5,
  convertSummary: { count: 1, totalUsd: 8, onPress: nothing },
  needsYou: [
    { kind: 'collect', id: 'wins', title: 'Rain in May', amount: 30, onPress: nothing },
    {
      kind: 'on-its-way',
      id: 'transfer',
      title: 'Cash → Base',
      detail: 'Usually less than a minute',
      movement: { stage: 'moving', amount: '$25.00', action: 'Details' },
      onPress: nothing,
    },
    {
      kind: 'expiring',
      id: 'order',
      title: 'Snow',
      detail: 'Buy 5 Yes at 4¢',
      expiresIn: '7m',
      onPress: nothing,
    },
  ],
};
const renderHeader = (value: ScoreboardListHeaderValue | undefined) =>
  renderSettled(
    <ScoreboardListHeaderProvider value={value}>
      <StableScoreboardListHeader />
    </ScoreboardListHeaderProvider>,
  );

test('the profit curve fills its box, with room for the dot at its end', () => {
  const points = [
    { time: 0, value: 0 },
    { time: 100, value: 4 },
  ];
  const line = 'M0.0,96.0 L196.0,4.0';
  expect(buildPnlPaths(points, 200, 100)).toEqual({
    line,
    area: `${line} L196.0,100 L0,100 Z`,
    end: { x: 196, y: 4 },
  });
  const [first] = points as [{ time: number; value: number }];
  expect(buildPnlPaths([first, first], 200, 100)?.line).toBe('M0.0,96.0 L0.0,96.0');
  expect([buildPnlPaths([first], 200, 100), buildPnlPaths(points, 0, 100)]).toEqual([undefined, undefined]);
});

test('another period can be chosen in every state, and each press counts once', async () => {
  const select = jest.spyOn(haptics, 'select');
  const onRangeChange = jest.fn();
  const states = [{ isBalanceHidden: true }, { points: [] }, { points: [], isLoading: true }];
  for (const { isBalanceHidden = false, ...state } of states) {
    const view = await renderSettled(
      <PortfolioPnlChart chart={{ ...chart, ...state, onRangeChange }} isBalanceHidden={isBalanceHidden} />,
    );
    press('value-hero.range.1W');
    press('value-hero.range.ALL');
    expect(screen.queryByLabelText('Profit past week')).toBeNull();
    view.unmount();
  }
  expect(onRangeChange.mock.calls).toEqual([['ALL'], ['ALL'], ['ALL']]);
  expect(select).toHaveBeenCalledTimes(3);
});

test.each([
  ['ready', { delta: 12.5, deltaPercent: 3.24 }, '$120.50', '~ +$12.50 (3.2%)past week'],
  ['stale', { delta: -4, deltaPercent: -2 }, '$120.50', '~ −$4.00 (2.0%)past week'],
  ['partial', { delta: 0.004 }, '$120.50', '$0.00past week'],
  ['ready', { delta: 3, deltaPercent: 0 }, '$120.50', '~ +$3.00 (0.0%)past week'],
  ['ready', { deltaPercent: 3 }, '$120.50', undefined],
  ['loading', { delta: 12.5 }, '—', undefined],
  ['unavailable', { delta: 12.5 }, '—', undefined],
] as const)('a total that is %s, with the change %j', async (status, change, total, delta) => {
  await renderSettled(
    <PortfolioValueHero
      totalValue={120.5}
      status={status}
      {...change}
      deltaLabel="past week"
      isBalanceHidden={false}
    />,
  );
  expect(textOf('value-hero.total')).toBe(total);
  // An icon is a letter of its own font.
  expect(textOf('value-hero.delta')?.replace(/\p{Co}/u, '~ ')).toBe(delta);
  expect(screen.queryByText('Showing saved balances') !== null).toBe(status === 'stale');
  expect(screen.queryByText('Not complete') !== null).toBe(status === 'partial');
});

test.each([
  ['loading', '—', 'Loading cash balance…', false],
  ['unavailable', '—', 'Cash balance unavailable', true],
  ['stale', '$9.50', 'Showing saved cash balance', true],
  ['ready', '$9.50', undefined, false],
] as const)('cash that is %s', async (cashStatus, amount, note, canRetry) => {
  const onRetry = jest.fn();
  const card = { cash: 9.5, cashStatus, inPlay: 0, isBalanceHidden: false };
  const view = await renderSettled(<CashCard {...card} onRetry={onRetry} onAddFunds={nothing} />);
  expect(textOf('cash.value')).toBe(amount);
  expect(textOf('cash.in-play')).toBe('In play $0.00');
  if (note) expect(screen.getByText(note)).toBeTruthy();
  expect(screen.queryByTestId('portfolio.cash.retry') !== null).toBe(canRetry);
  expect(screen.queryByTestId('portfolio.cash.withdraw')).toBeNull();
  view.rerender(<CashCard {...card} />);
  expect(screen.queryByRole('button')).toBeNull();
});

test('hidden balances leave no dollar figure, only what can be heard', async () => {
  const view = await renderHeader(full);
  expect(textOf('balance')?.match(/\$/g)).toHaveLength(7);
  view.unmount();
  await renderHeader({ ...full, isBalanceHidden: true });
  expect(textOf('balance')).not.toContain('$');
  expect(textOf('needs-you.expiring')).toContain('Buy 5 Yes at 4¢');
  expect(screen.getByLabelText('Profit chart hidden')).toBeTruthy();
  expect(screen.getByLabelText('1 asset ready to convert, $8.00. Open Assets')).toBeTruthy();
  expect(screen.getByLabelText('Show balances')).toBeTruthy();
  expect(screen.getByLabelText('Showing Polymarket account 2')).toBeTruthy();
  expect(screen.queryByTestId('portfolio.social-stats')).toBeNull();
});

test('the compact summary says what it knows', async () => {
  const view = await renderSettled(<StickyPortfolioSummary deltaPercent={-2} isBalanceHidden={false} />);
  expect(textOf('summary')).toBe('Portfolio—−2.0%');
  view.rerender(<StickyPortfolioSummary totalValue={5} deltaPercent={-2} isBalanceHidden />);
  expect(textOf('summary')).toBe('Portfolio••••');
});

test('what waits for the person folds away for good, and an arrival can be dismissed', async () => {
  const onDismiss = jest.fn();
  const arrival = {
    kind: 'deposit-arrived',
    id: 'eth',
    title: '1 ETH landed on Base',
    onPress: nothing,
  } as const;
  const needsYou = [...full.needsYou, { ...arrival, onDismiss }];
  const view = await renderHeader({ ...full, needsYou });
  const card = screen.getByTestId('portfolio.needs-you.deposit-arrived');
  expect(within(card).getByText('New balance')).toBeTruthy();
  press('needs-you.deposit-arrived.dismiss');
  expect(onDismiss).toHaveBeenCalledTimes(1);
  expect(screen.queryByTestId('portfolio.needs-you.collect.dismiss')).toBeNull();

  const toggle = screen.getByLabelText('Needs you, 4');
  expect(toggle.getAttribute('aria-expanded')).toBe('true');
  fireEvent.click(toggle);
  expect(screen.queryByTestId('portfolio.needs-you.rail')).toBeNull();
  expect(usePortfolioStore.getState().isNeedsYouCollapsed).toBe(true);
  view.unmount();
  await renderHeader({ ...full, needsYou: [] });
  expect(screen.queryByTestId('portfolio.needs-you')).toBeNull();
  act(() => usePortfolioStore.getState().resetPreferences());
});

test('without values there is no header', async () => {
  const { container } = await renderHeader(undefined);
  expect(container.textContent).toBe('');
});
