import { renderApp } from '@test/renderApp';
import { fireEvent, screen, within } from '@testing-library/react';
import { setStringAsync } from 'expo-clipboard';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { openInfoDetailSheet } from '@/frame/sheets/presentSheet';
import { renderSettled } from '@/ui/controls/renderSettled';
import type { EmergingWinnerTrader } from '../insights/traderRecords';
import { walletPerformance } from '../performance/wallet.fixture';
import { ConfidenceRing } from './ConfidenceRing';
import { EmergingWinnerCard, type EmergingWinnerCardProps } from './EmergingWinnerCard';
import { WalletPerformanceCard } from './WalletPerformanceCard';

jest.mock('expo-clipboard', () => ({ setStringAsync: jest.fn(async () => true) }));

jest.mock('@/frame/sheets/presentSheet', () => ({
  ...jest.requireActual('@/frame/sheets/presentSheet'),
  openInfoDetailSheet: jest.fn(async () => undefined),
}));

const wallet = walletPerformance({ walletAddress: `0x${'AB'.repeat(20)}` });
const { walletAddress, bayesian } = wallet;
if (!bayesian) throw new Error('The wallet has no scoring');
const trader: EmergingWinnerTrader = { ...bayesian, walletAddress, winRate: 65, tradeCount: 20 };
const onPress = jest.fn();
beforeEach(() => {
  jest.clearAllMocks();
  useBookmarksStore.setState({ bookmarks: {} });
});

const drawWinner = (changes: Partial<EmergingWinnerCardProps> = {}) =>
  renderApp(
    <EmergingWinnerCard
      trader={trader}
      walletSummary={wallet}
      activePositionsCount={2}
      showFooterActions
      onPress={onPress}
      testID="card"
      {...changes}
    />,
    { user: 'guest' },
  );
const card = () => screen.getByTestId('card');
/** Without the glyphs of its icons. */
const textOf = (element: HTMLElement) => element.textContent?.replace(/\p{Co}/gu, '');

describe('the card of a wallet', () => {
  test('opens with one press, and copies the whole address without opening', async () => {
    await renderSettled(<WalletPerformanceCard wallet={wallet} onPress={onPress} />);
    fireEvent.click(screen.getByRole('button', { name: 'Copy address' }));
    expect(setStringAsync).toHaveBeenCalledWith(walletAddress);
    expect(onPress).not.toHaveBeenCalled();
    fireEvent.click(screen.getByRole('link', { name: 'Trader 0xABAB...ABAB' }));
    expect(onPress).toHaveBeenCalledTimes(1);
  });

  test('shows the scoring where there is one, and says so where nothing is known', async () => {
    const { rerender } = await renderSettled(
      <WalletPerformanceCard wallet={{ ...wallet, bayesian: { ...bayesian, sharpeRatio: 0 } }} />,
    );
    expect(screen.getByText('Sharpe').parentElement?.parentElement).toHaveTextContent('Sharpe0.00');
    expect(screen.getByText('Emerging')).toBeVisible();
    rerender(<WalletPerformanceCard wallet={{ walletAddress, label: 'insufficient_data' }} />);
    expect(screen.getByText('N/A')).toBeVisible();
    expect(screen.getByText('Momentum')).toBeVisible();
    expect(screen.queryByText('Last Trade')).toBeNull();
    expect(document.body).not.toHaveTextContent(/NaN|undefined/);
  });
});

describe('the card of a trader with an edge', () => {
  test('saves them under one id, whatever the letter case, without opening', async () => {
    await drawWinner();
    fireEvent.click(screen.getByRole('button', { name: 'Bookmark trader' }));
    expect(await screen.findByText('Bookmarked')).toBeVisible();
    expect(useBookmarksStore.getState().getBookmarksList()).toMatchObject([
      {
        id: `trader:${walletAddress.toLowerCase()}`,
        slug: walletAddress.toLowerCase(),
        title: '0xABAB...ABAB',
        source: 'prediction',
        meta: {
          traderLabel: 'winner',
          traderSkillLevel: 'EMERGING_WINNER',
          traderConfidence: 0.87,
          activePositionsCount: 2,
          traderTradeCount: 20,
          traderEvPerTrade: 60,
        },
      },
    ]);
    fireEvent.click(screen.getByRole('button', { name: 'Remove trader bookmark' }));
    expect(useBookmarksStore.getState().getBookmarksList()).toEqual([]);
    expect(onPress).not.toHaveBeenCalled();
  });

  test('opens once, by the card as by its button', async () => {
    await drawWinner();
    fireEvent.click(screen.getByRole('button', { name: 'View Details' }));
    expect(onPress).toHaveBeenCalledTimes(1);
    fireEvent.click(card());
    expect(onPress).toHaveBeenCalledTimes(2);
  });

  test('explains its figures without opening', async () => {
    await drawWinner();
    for (const [name, title] of [
      ['What EV/Trade means', 'EV/Trade'],
      ['What Capital Multiple means', 'Capital Multiple'],
      ['Confidence 87%', 'Confidence'],
    ] as const) {
      fireEvent.click(screen.getByRole('button', { name }));
      expect(openInfoDetailSheet).toHaveBeenLastCalledWith(expect.objectContaining({ title }));
    }
    expect(onPress).not.toHaveBeenCalled();
  });

  test('takes figures from its caller, and leaves unknown ones unknown', async () => {
    const app = await drawWinner({
      trader: { ...trader, winRate: undefined, tradeCount: undefined, evPerTrade: undefined },
      walletSummary: undefined,
      showConfidence: false,
      onPress: undefined,
    });
    expect(textOf(card())).toContain('Historical Edge--Win Rate--EV/Trade--All-Time P/L--Trades--');
    expect(screen.queryByRole('button', { name: /^Confidence/ })).toBeNull();
    expect(screen.getByRole('button', { name: 'View Details' })).toBeDisabled();
    app.rerender(
      <EmergingWinnerCard
        trader={trader}
        walletSummary={{ ...wallet, netProfitUsd: -380 }}
        activePositionsCount={0}
        showFooterActions={false}
        heroPrimaryOverride={{ label: 'Volume', value: '$5', tone: 'neutral' }}
        metricsOverride={{ evTrade: { label: 'Edge', value: '--', tone: 'neutral', hideInfo: true } }}
        testID="card"
      />,
    );
    expect(textOf(card())).toContain('Volume$5Win Rate65.0%Edge--All-Time P/L-$350.00Trades20');
    expect(within(card()).queryByRole('button', { name: /means$/ })).toBeNull();
  });
});

test('a ring is neither more than full nor less than empty', async () => {
  const ring = async (value: number) => {
    const { container, unmount } = await renderSettled(
      <ConfidenceRing value={value} color="#fff" textColor="#fff" />,
    );
    const text = container.textContent;
    unmount();
    return text;
  };
  expect([await ring(1.3), await ring(-0.2), await ring(0.874)]).toEqual(['100%', '0%', '87%']);
});
