import { allowConsole } from '@test/console';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { SafeAreaInsetsContext } from 'react-native-safe-area-context';
import { usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { provideNativeSheets } from '@/frame/sheets/nativeSheets';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { presentHistoryData } from '../presentHistory';
import { openHistoryDetails } from './historyDetails';
import { PredictionHistoryDetailsSheet } from './PredictionHistoryDetailsSheet';

const isOpen = () => useSheetPayloadStore.getState().openSheets.has(SHEET_IDS.PREDICTION_HISTORY_DETAILS);

test('a sale tells of the position that it closed, and leads to its market once the sheet is gone', async () => {
  const market = { conditionId: '0xc', asset: 't', title: 'Rain?', outcome: 'Yes', icon: 'art.png' };
  const place = {
    _platform: 'polymarket',
    _polymarketType: 'markets',
    timestamp: 1_700_000_000_000,
  } as const;
  const sale = { ...market, side: 'SELL', size: 12, price: 0.6 } as const;
  const [item] = presentHistoryData([
    { ...place, _historyType: 'trade', data: sale },
    {
      ...place,
      _historyType: 'closed',
      data: { ...market, avgPrice: 0.4, totalBought: 12, realizedPnl: 2.4 },
    },
  ]);
  if (!item) throw new Error('A sale is a line of the history');
  await startTestApp();
  provideNativeSheets({ present: async () => undefined, dismiss: async () => undefined });
  const onViewMarket = jest.fn(() => expect(isOpen()).toBe(false));
  const payload = { item, accountLabel: 'Polymarket account 2', onViewMarket };
  await openHistoryDetails(payload);
  allowConsole(/not wrapped in act/);
  const insets = { top: 0, right: 0, bottom: 0, left: 0 };
  render(
    <SafeAreaInsetsContext value={insets}>
      <PredictionHistoryDetailsSheet type="entry" {...payload} onClose={jest.fn()} />
    </SafeAreaInsetsContext>,
  );

  const sheet = screen.getByTestId('history.details');
  for (const text of ['Rain?', '+$7.20', 'P&L +$2.40', '60¢', 'Cost', '$4.80', 'Polymarket account 2']) {
    expect(sheet).toHaveTextContent(text);
  }
  expect(screen.queryByTestId('history.details.share')).toBeNull();
  act(() => usePortfolioStore.setState({ isBalanceHidden: true }));
  expect(sheet.textContent).not.toMatch(/\$|12 sh/);

  fireEvent.click(screen.getByTestId('history.details.market'));
  expect(onViewMarket).not.toHaveBeenCalled();
  await waitFor(() => expect(onViewMarket).toHaveBeenCalledTimes(1));
});
