import { givePosition } from '@sandbox/testing/givePosition.ts';
import { arrangeAccount, viewAccount } from '@sandbox/world/hyperliquid/arrange.ts';
import { giveOutcomeTrades } from '@sandbox/world/hyperliquid/outcomeTrades.ts';
import { needMarket } from '@sandbox/world/markets/marketViews.ts';
import { giveCombo } from '@sandbox/world/venue/heldCombos.ts';
import { givePastCalls } from '@sandbox/world/venue/pastCalls.ts';
import { enterOrder, venueAccountOf } from '@sandbox/world/venue/venueAccount.ts';
import { alterAnswers } from '@test/alterAnswers';
import { startFastClock } from '@test/clock';
import { setOnline } from '@test/network';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor, within } from '@testing-library/react';
import { router } from 'expo-router';
import { usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { queryClient } from '@/core/query';
import { usePositionsPriceStore } from '@/features/positions/prices/positionPrices';
import { Text } from '@/ui/text/Text';
import { usePortfolioView } from './list/usePortfolioView';
import { PortfolioScreen } from './PortfolioScreen';
import { PredictionPositionsScreen } from './PredictionPositionsScreen';

const AT_REST = { timeout: 10_000 };
const list = () => screen.getByTestId('portfolio.list').textContent;
const openPortfolio = () => renderApp(<PortfolioScreen />, { path: '/home' });

/** Without a layout the tabs count as pinned, and stand there twice. */
const openTab = (tab: string) =>
  fireEvent.click(screen.getAllByTestId(`portfolio.tab.${tab}`)[0] as HTMLElement);

test('somebody without an account is shown how to begin, and waits for nothing', async () => {
  await startTestApp({ ready: false });
  await openPortfolio();
  await waitFor(() => expect(list()).toContain('Getting started'), AT_REST);
  openTab('activity');
  await waitFor(() => expect(list()).toContain('Every trade lands here'), AT_REST);
  openTab('performance');
  await waitFor(() => expect(list()).toContain('Your record starts here'), AT_REST);
});

test('a guest who comes by a link is asked to sign in, and waits for no balance', async () => {
  await startTestApp({ user: 'guest' });
  await renderApp(<PredictionPositionsScreen />, { path: '/prediction/positions' });
  expect(screen.queryByText(/Loading/)).toBeNull();
  fireEvent.click(screen.getByTestId('portfolio.empty.primary'));
  await screen.findAllByText('Create Wallet to Trade');
});

test('what has changed while somebody was elsewhere is there when they come back', async () => {
  const { sandbox, person } = await startTestApp();
  givePosition(sandbox, person.id);
  await openPortfolio();
  await waitFor(() => expect(list()).toContain('Live · 1'), AT_REST);
  act(() => router.push('/account'));
  giveCombo(sandbox, person.id);
  await queryClient.invalidateQueries({ refetchType: 'none' });
  act(() => router.back());
  await waitFor(() => expect(list()).toContain('Live · 2'), AT_REST);
});

test('the change under the total moves with it, before it is read again', async () => {
  const { sandbox, person } = await startTestApp();
  const { tokenId } = givePosition(sandbox, person.id, { shares: 100 });
  await openPortfolio();
  const amount = (part: string) => {
    const text = screen.getByTestId(`portfolio.value-hero.${part}`).textContent ?? '';
    const [, minus, dollars] = /(−?)\$([\d.]+)/.exec(text) ?? [];
    return Number(dollars) * (minus ? -1 : 1);
  };
  const bid = (bestBid: string) =>
    act(() => usePositionsPriceStore.getState().updatePrices([[tokenId, { bestBid }]]));
  await waitFor(() => expect(amount('delta')).not.toBeNaN(), AT_REST);
  bid('0.40');
  const before = { total: amount('total'), delta: amount('delta') };
  bid('0.15');
  expect(amount('total')).toBeCloseTo(before.total - 25, 2);
  expect(amount('delta')).toBeCloseTo(before.delta - 25, 1);
});

test('a link to the wallets leads on to them, and back to the portfolio', async () => {
  await startTestApp();
  const { pathname } = await renderApp(<PortfolioScreen />, { path: '/home?wallets=add' });
  await waitFor(() => expect(pathname()).toBe('/connected-accounts'));
  act(() => router.back());
  await waitFor(() => expect(pathname()).toBe('/home'));
});

test('with one source failing the others still show, and what is not known is no amount', async () => {
  const { sandbox, person } = await startTestApp();
  givePosition(sandbox, person.id);
  giveCombo(sandbox, person.id);
  givePastCalls(sandbox, person.id, 4);
  for (const path of [/combos\/positions/, /prediction-markets\/trades$/]) {
    sandbox.faults.add({ kind: 'error', path, status: 404, times: Number.POSITIVE_INFINITY });
  }
  await openPortfolio();
  await waitFor(() => expect(list()).toContain('Live · 1'), AT_REST);
  await waitFor(() => expect(screen.getByTestId('portfolio.cash.value').textContent).toMatch(/^\$/));
  expect(screen.getByTestId('portfolio.value-hero.total').textContent).toBe('—');
  openTab('activity');
  await screen.findByTestId('prediction.history.partial', {}, AT_REST);
  expect(screen.getAllByTestId('portfolio.activity.entry').length).toBeGreaterThan(2);
});

test('what fails once at the start is tried again, and nobody is told', async () => {
  const { sandbox, person } = await startTestApp();
  givePosition(sandbox, person.id);
  for (const path of [/combos\/positions/, /predictions\/orders$/]) {
    sandbox.faults.add({ kind: 'error', path, status: 404 });
  }
  await openPortfolio();
  const notices = new Set<string | null>();
  await waitFor(() => {
    notices.add(screen.queryByTestId('portfolio.partial')?.textContent ?? null);
    expect(screen.getByTestId('portfolio.value-hero.total').textContent).toMatch(/\d/);
    expect(screen.queryByTestId('portfolio.loading')).toBeNull();
  }, AT_REST);
  expect([...notices]).toEqual([null]);
});

function Pull() {
  const { refresh, isRefreshing, rows } = usePortfolioView({
    scrollToTabs: jest.fn(),
    initialTab: 'positions',
    initialPlatform: 'all',
    onSelectPosition: async () => true,
  });
  const count = rows.filter(({ type }) => type === 'position').length;
  return <Text onPress={() => void refresh()}>{`${isRefreshing} ${count}`}</Text>;
}

test('without a network a refresh ends, and what was there stays', async () => {
  const { sandbox, person } = await startTestApp();
  givePosition(sandbox, person.id);
  await renderApp(<Pull />);
  const pull = await screen.findByText('false 1', undefined, AT_REST);
  setOnline(false);
  fireEvent.click(pull);
  expect(pull).toHaveTextContent('true 1');
  await waitFor(() => expect(pull).toHaveTextContent('false 1'), AT_REST);
});

test('the cancellation of an order ends as the list of orders then says', async () => {
  const { sandbox, person } = await startTestApp();
  const { tokenIds } = needMarket(sandbox, 'will-turnout-in-the-norlund-election-exceed-70');
  for (const price of [0.1, 0.11]) {
    enterOrder(sandbox, person.id, { side: 'BUY', tokenId: tokenIds[0], shares: 50, price });
  }
  await openPortfolio();
  const cancel = () =>
    fireEvent.click(screen.getAllByTestId('scoreboard.order-row.cancel')[0] as HTMLElement);
  const open = () =>
    venueAccountOf(sandbox, person.id).orders.filter(({ status }) => status === 'LIVE').length;
  await waitFor(() => expect(list()).toContain('Live · 2'), AT_REST);
  const figure = (id: string) => screen.getByTestId(`portfolio.${id}`).textContent;
  await waitFor(() => expect(figure('cash.in-play')).toBe('In play $10.50'), AT_REST);
  const total = figure('value-hero.total');
  expect(total).toMatch(/^\$/);

  setOnline(false);
  cancel();
  await screen.findByText('Nothing was sent');
  setOnline(true);
  await waitFor(() => expect(screen.queryByText('Nothing was sent')).toBeNull(), AT_REST);

  const path = /orders\/cancel/;
  sandbox.faults.add({ kind: 'error', path, status: 422 });
  cancel();
  await screen.findByText(/It is still open/);
  expect(open()).toBe(2);

  sandbox.faults.add({ kind: 'lose-answer', path });
  cancel();
  await waitFor(() => expect(list()).toContain('Live · 1'));
  expect(open()).toBe(1);
  expect(screen.queryByText(/couldn't confirm/)).toBeNull();
  // What an order holds back is still the person's.
  await waitFor(() => expect(figure('cash.in-play')).toMatch(/^In play \$5\.[05]0$/), AT_REST);
  expect(figure('value-hero.total')).toBe(total);
});

test('shares and orders on the exchange are listed, too, and cancelled from their position', async () => {
  const { sandbox, person } = await startTestApp();
  giveOutcomeTrades(sandbox, person.evm);
  await openPortfolio();
  await waitFor(() => expect(list()).toContain('1 open order · Sell 5'), AT_REST);
  const offered = () => viewAccount(sandbox, person.evm).openOrders;
  const orderId = `position-sheet.order.hl:${offered()[0]?.oid}`;
  const cancel = async () => {
    fireEvent.click(screen.getByTestId('scoreboard.row.open'));
    const [order] = await screen.findAllByTestId(orderId);
    fireEvent.click(order as HTMLElement);
  };

  // Only an agent can cancel there. Whoever has none is asked whether they want one.
  const question = jest.spyOn(window, 'confirm').mockReturnValue(false);
  await cancel();
  await waitFor(() => expect(screen.queryByTestId(orderId)).toBeNull());
  expect(question.mock.calls).toEqual([[expect.stringContaining('Enable trading to cancel this order?')]]);
  expect([offered().length, screen.queryByText(/It is still open/)]).toEqual([1, null]);

  question.mockReturnValue(true);
  await cancel();
  await waitFor(() => expect(list()).not.toContain('open order'));
  expect(offered()).toEqual([]);
});

test('the screen of Hyperliquid says nothing of the calls on Polymarket', async () => {
  const { sandbox, person } = await startTestApp();
  giveOutcomeTrades(sandbox, person.evm);
  givePastCalls(sandbox, person.id, 4);
  const { tokenIds } = needMarket(sandbox, 'will-turnout-in-the-norlund-election-exceed-70');
  enterOrder(sandbox, person.id, { side: 'BUY', tokenId: tokenIds[0], shares: 5000, price: 0.01 });
  const path = '/prediction/positions?platform=hyperliquid&tab=performance';
  await renderApp(<PredictionPositionsScreen />, { path });
  await waitFor(() => expect(list()).toContain('1 open order · Sell 5'), AT_REST);
  for (const part of ['tab.performance', 'value-hero.chart', 'value-hero.delta']) {
    expect(screen.queryByTestId(`portfolio.${part}`)).toBeNull();
  }
  const inPlay = () => screen.getByTestId('portfolio.cash.in-play').textContent?.replace(/[^\d.]/g, '');
  await waitFor(() => expect(Number(inPlay())).toBeGreaterThan(0));
  expect(Number(inPlay())).toBeLessThan(50);
  openTab('activity');
  await screen.findAllByTestId('portfolio.activity.entry', {}, AT_REST);
  expect(list()).not.toContain('closed call');
});

test('tokens on Hyperliquid are among the assets, without a way to convert them', async () => {
  const { sandbox, person } = await startTestApp();
  arrangeAccount(sandbox, person.evm, { spot: '40', tokens: { HYPE: '12.5', '+3011': '12' } });
  await openPortfolio();
  openTab('assets');
  const onHyperliquid = () => screen.queryAllByTestId(/^portfolio\.asset\.hyperliquid:/);
  await waitFor(() => expect(onHyperliquid()).toHaveLength(1), AT_REST);
  const [hype] = onHyperliquid();
  expect(hype).toHaveTextContent(/12\.50? HYPE · Hyperliquid≈ \$[\d,.]+Not supported yet$/);
});

test('trying again also reads the prices of the tokens on Hyperliquid', async () => {
  startFastClock();
  const { sandbox, person } = await startTestApp();
  arrangeAccount(sandbox, person.evm, { tokens: { HYPE: '12.5' } });
  let isDown = true;
  alterAnswers(/hyperliquid\/info/, (answer) => (isDown && answer?.[0]?.universe ? [] : answer));
  await openPortfolio();
  openTab('assets');
  const notice = await screen.findByTestId('portfolio.assets.partial', {}, AT_REST);
  isDown = false;
  fireEvent.click(within(notice).getByRole('button'));
  await screen.findByTestId(/^portfolio\.asset\.hyperliquid:/, {}, AT_REST);
});

test('hidden balances hide every dollar of every tab', async () => {
  const { sandbox, person } = await startTestApp();
  givePosition(sandbox, person.id);
  await openPortfolio();
  await waitFor(() => expect(list()).toContain('Live · 1'), AT_REST);
  act(() => usePortfolioStore.getState().toggleBalanceVisibility());
  for (const [tab, text] of [
    ['positions', 'Live · 1'],
    ['activity', 'Bought Yes'],
    ['assets', 'Ready to convert'],
  ] as const) {
    openTab(tab);
    await waitFor(() => expect(list()).toContain(text), AT_REST);
    expect(list()).not.toMatch(/\$\d/);
  }
});
