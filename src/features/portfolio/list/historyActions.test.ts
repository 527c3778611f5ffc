import { router } from 'expo-router';
import type { HistoryEntry } from '@/features/positions/history/historyEntry';
import { sharePosition, shareTrade } from '@/features/share/present/shareCards';
import { getMarketOpening } from './openHistoryEntry';
import { createClosedPositionCard, getHistoryShare } from './shareHistory';

jest.mock('@/features/share/present/shareCards');

const polymarket = (
  _historyType: 'trade' | 'closed' | 'activity',
  data: object,
  _polymarketType: 'markets' | 'combos' = 'markets',
) => ({ _platform: 'polymarket', _polymarketType, _historyType, timestamp: 0, data });
const display = { eventId: 'question-1', outcomeId: 7, eventTitle: 'Rain?', sideLabel: 'Yes' };
const fill = {
  display,
  outcomeSide: 'YES',
  orderSide: 'buy',
  price: 0.4,
  size: 5,
  value: 2,
  id: 'f1',
  hash: null,
};
const hyperliquid = (data: object) => ({
  _platform: 'hyperliquid',
  _historyType: 'trade',
  timestamp: 0,
  data,
});
const entry = (source: object, fields: Partial<HistoryEntry> = {}) =>
  ({ kind: 'trade', amount: 2, outcome: 'Yes', ...fields, source }) as HistoryEntry;

const market = { slug: 'rain', conditionId: '0x1' };
const order = entry(hyperliquid({ kind: 'order', order: { display } }), { kind: 'order' });

test('a line leads to its market, if it has one', () => {
  const push = jest.spyOn(router, 'push').mockImplementation();
  getMarketOpening(entry(polymarket('trade', market)))?.();
  getMarketOpening(entry(polymarket('closed', { conditionId: '0x1' })))?.();
  expect(push.mock.calls.map(([route]) => (route as { params: object }).params)).toEqual([
    { slug: 'rain', edgeConditionId: '0x1', edgeOutcomeLabel: 'Yes' },
    { slug: 'polymarket:0x1', edgeConditionId: '0x1', edgeOutcomeLabel: 'Yes' },
  ]);
  expect(getMarketOpening(entry(polymarket('activity', market, 'combos')))).toBeUndefined();
  expect(getMarketOpening(entry(polymarket('trade', {})))).toBeUndefined();
  expect(getMarketOpening(order)).toBeDefined();
});

test('only what has all its figures can be shared', () => {
  getHistoryShare(entry(hyperliquid({ kind: 'fill', fill }), { title: 'Rain? · Oslo' }))?.();
  getHistoryShare(entry(polymarket('trade', { ...market, price: 0.4, size: 5, transactionHash: '0x2' })))?.();
  const route = { type: 'hip4', eventId: 'question-1', outcomeId: 7 };
  expect(jest.mocked(shareTrade).mock.calls).toMatchObject([
    [{ title: 'Rain? · Oslo', side: 'BUY', transactionHash: 'f1', route }, 'prediction_hip4_fill_history'],
    [{ title: 'Prediction market', value: 2, transactionHash: '0x2' }, 'prediction_trade_history'],
  ]);
  const closed = { avgPrice: 0.5, totalBought: 10 };
  const linkedResult = entry(polymarket('closed', closed), { pnl: 3 });
  getHistoryShare(linkedResult)?.();
  getHistoryShare(entry(polymarket('activity', market), { linkedResult }))?.();
  expect(sharePosition).toHaveBeenCalledTimes(2);
  for (const one of [
    order,
    entry(polymarket('closed', closed)),
    entry(polymarket('trade', { price: 0.4 })),
    entry(polymarket('activity', market)),
  ]) {
    expect(getHistoryShare(one)).toBeUndefined();
  }
  expect(createClosedPositionCard({ ...closed, realizedPnl: 1 })).toMatchObject({ value: 6, pnlPercent: 20 });
  expect(createClosedPositionCard({ totalBought: 0, realizedPnl: 1 })).toMatchObject({
    invested: 0,
    pnlPercent: 0,
  });
});
