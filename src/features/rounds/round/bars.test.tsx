import { act, fireEvent, screen } from '@testing-library/react';
import { router } from 'expo-router';
import type { ReactElement } from 'react';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { renderSettled } from '@/ui/controls/renderSettled';
import { aPosition, aRound } from '../orders/rounds.fixture';
import { depositForRounds } from './BetBar';
import { getAddMoreEstimate } from './bar/addMoreEstimate';
import { describeBetObstacle, getBetAction } from './bar/betAction';
import { PositionStrip } from './bar/PositionStrip';
import { getPositionResult, isRoundOver } from './bar/roundResult';
import { TradeBarShell } from './bar/TradeBarShell';
import { tradeCents, tradeSignedUsd, tradeUsd } from './bar/tradeTexts';
import { PendingOrderStatusCard } from './PendingOrderStatusCard';

const at = (id: string) => screen.queryByTestId(`upOrDown.${id}`);

async function draw(piece: ReactElement) {
  const framed = (shown: ReactElement) => (
    <SafeAreaProvider initialMetrics={initialWindowMetrics}>{shown}</SafeAreaProvider>
  );
  const { rerender } = await renderSettled(framed(piece));
  return { rerender: (next: ReactElement) => rerender(framed(next)) };
}

test('money reads the same everywhere', () => {
  expect([tradeUsd(1234.5), tradeCents(0.535), tradeCents(0.5)]).toEqual(['$1,234.50', '53.5¢', '50¢']);
  expect([tradeSignedUsd(0), tradeSignedUsd(-3.5)]).toEqual(['+$0.00', '−$3.50']);
});

test('an order that nobody can judge is the person’s, once they have looked at their orders', async () => {
  const [onAcknowledge, onViewOrders] = [jest.fn(), jest.fn()];
  const order = { side: 'UP', amount: 10, action: 'BUY', requestedShares: 18.18, orderId: '0xabc' } as const;
  const card = (props: object) => (
    <PendingOrderStatusCard
      inline
      stage="checking_order"
      {...order}
      {...{ onAcknowledge, onViewOrders }}
      {...props}
    />
  );
  const { rerender } = await draw(card({}));
  expect(at('pendingOrder')).toHaveTextContent('Order submitted');
  expect(at('pendingOrder')).toHaveTextContent('$10.00 requested · UP');
  rerender(card({ stage: 'unknown', requiresAcknowledgement: true }));
  expect(at('pendingOrder')).toHaveTextContent('Check Orders before placing another order.');
  expect(at('pending.acknowledge')).toBeNull();
  fireEvent.click(screen.getByTestId('upOrDown.pending.viewOrders'));
  fireEvent.click(screen.getByTestId('upOrDown.pending.acknowledge'));
  expect([onViewOrders, onAcknowledge].map(({ mock }) => mock.calls.length)).toEqual([1, 1]);
  rerender(card({ stage: 'confirmed', action: 'SELL' }));
  expect(at('pendingOrder')).toHaveTextContent(/Trade confirmed.*18\.18 shares to sell requested · UP/);
});

test('a double tap on the balance opens one screen', async () => {
  const push = jest.spyOn(router, 'push').mockImplementation(() => undefined);
  await draw(<TradeBarShell title="Bet" balance="5" onDeposit={depositForRounds} />);
  fireEvent.click(screen.getByTestId('upOrDown.deposit'));
  fireEvent.click(screen.getByTestId('upOrDown.deposit'));
  expect(push).toHaveBeenCalledTimes(1);
});

test('the sheet shows a balance that can be added to, and nothing inside while it is collapsed', async () => {
  const [onCollapse, onBack] = [jest.fn(), jest.fn()];
  const sheet = (props: object) => (
    <TradeBarShell title="Bet" onDeposit={jest.fn()} footer={<i data-testid="footer" />} {...props}>
      <i data-testid="body" />
    </TradeBarShell>
  );
  const { rerender } = await draw(sheet({ balance: '12.3456', onBack }));
  expect(at('deposit')).toHaveTextContent('12.35 pUSD');
  fireEvent.click(screen.getByTestId('upOrDown.trade.handle'));
  expect(onBack).toHaveBeenCalledTimes(1);
  const cashElsewhere = '$40.00 more on Hyperliquid';
  rerender(sheet({ balance: '12', cashElsewhere }));
  expect(at('cashElsewhere')).toHaveTextContent(cashElsewhere);
  act(() => usePortfolioStore.setState({ isBalanceHidden: true }));
  expect(at('cashElsewhere')).toBeNull();
  act(() => usePortfolioStore.setState({ isBalanceHidden: false }));
  rerender(sheet({ balance: 'abc', onCollapse, expanded: false }));
  expect(at('deposit')).toHaveTextContent('— pUSD');
  expect([screen.queryByTestId('body'), screen.queryByTestId('footer')]).toEqual([null, null]);
  expect(at('trade.handle')).toHaveAccessibleName('Expand sheet');
  rerender(sheet({ onCollapse, busy: true }));
  expect(at('trade.handle')).toHaveAttribute('aria-disabled', 'true');
  rerender(sheet({}));
  expect([at('trade.handle'), at('trade.back')]).toEqual([null, null]);
});

test('a holding in one line', async () => {
  const onChangeSide = jest.fn();
  const position = aPosition({ side: 'DOWN', shares: 3, costBasis: 1.2 });
  const { rerender } = await draw(<PositionStrip position={position} />);
  expect(at('existingPosition')).toHaveTextContent('DOWN · 3.00 shares$1.20 invested');
  expect(screen.queryByRole('button')).toBeNull();
  rerender(<PositionStrip simple position={position} onChangeSide={onChangeSide} />);
  expect(screen.getByRole('button', { name: 'Change side' })).toHaveTextContent(
    'Your Down position$1.20 invested ⌄',
  );
  act(() => usePortfolioStore.setState({ isBalanceHidden: true }));
  expect(at('existingPosition')).not.toHaveTextContent('$');
  act(() => usePortfolioStore.setState({ isBalanceHidden: false }));
});

test('what a bet adds up to', () => {
  const round = aRound({ upPrice: 0.5, downPrice: 1 });
  const held = aPosition({ shares: 4, costBasis: 2 });
  const sum = { shares: 24, cost: 12, averagePrice: 0.5, payout: 24, profit: 12 };
  expect(getAddMoreEstimate(round, 'UP', 10, held)).toEqual({ ...sum, price: 0.5, existing: held });
  expect(getAddMoreEstimate(round, 'UP', 10, aPosition({ tokenId: 'other' }))).toMatchObject({ shares: 20 });
  expect(getAddMoreEstimate(round, 'UP', 0.99, null)).toBeNull();
  expect(getAddMoreEstimate(round, 'DOWN', 10, null)).toBeNull();
});

test('a bet is told what it waits for', () => {
  const why = (amount: number, balance: string | null, changes = {}) =>
    describeBetObstacle({ market: aRound(changes), amount, balance });
  expect([why(5, null), why(0, '9'), why(10, '9.996'), why(9, '9')]).toEqual([
    'Reading your balance…',
    'Bet at least $1',
    // Never more than they can bet.
    'You have $9.99',
    undefined,
  ]);
  expect(why(5, null, { lifecycle: 'LOCKED' })).toBe('This round takes no bets right now');
});

test('a bet of all the cash says what it pays, and no limit that may not hold', () => {
  const bet = (amount: number) =>
    getBetAction({
      ...{ market: aRound({ upPrice: 0.5 }), side: 'UP', amount, balance: '100' },
      ...{ needsApproval: false, isEnabling: false, isPlacing: false },
      ...{ placeBet: jest.fn(), enableTrading: jest.fn(), addFunds: jest.fn() },
    });
  expect([bet(10), bet(100)].map(({ subtitle }) => subtitle)).toEqual([
    'Pays $20.00 if it wins',
    'Pays $200.00 if it wins. Fees may not fit.',
  ]);
});

test('each holding has its own result, also for somebody who held both sides', () => {
  const [up, down] = [aPosition({ costBasis: 6 }), aPosition({ side: 'DOWN', costBasis: 5 })];
  expect([up, down].map((held) => getPositionResult(held, 'UP'))).toEqual([
    { payout: 10, profit: 4 },
    { payout: 0, profit: -5 },
  ]);
  expect(getPositionResult(up, 'SPLIT')).toEqual({ payout: 5, profit: -1 });
});

test('a round is over when the server says so, or when its time is and it takes no orders', () => {
  const at = (changes: object) => isRoundOver(aRound({ candleEndTime: 100, ...changes }), 100);
  expect(at({ tradable: true })).toBe(false);
  expect(at({ timeRemaining: 0 })).toBe(true);
  expect(isRoundOver(aRound({ candleEndTime: 100, lifecycle: 'LOCKED' }), 99)).toBe(false);
  expect(isRoundOver(aRound({ lifecycle: 'AWAITING_RESOLUTION' }), 0)).toBe(true);
});
