import { fireEvent, screen } from '@testing-library/react';
import * as tracking from '@/core/analytics/track';
import { renderSettled } from '@/ui/controls/renderSettled';
import {
  PublicPolymarketRecordSummary,
  type PublicPolymarketRecordSummaryProps,
} from './PublicPolymarketRecordSummary';
import { publicRecord } from './record.fixture';

const ignore = () => undefined;
const data = publicRecord();

const Summary = (props: Partial<PublicPolymarketRecordSummaryProps>) => (
  <PublicPolymarketRecordSummary
    timeframe="7D"
    onTimeframeChange={ignore}
    isLoading={false}
    isError={false}
    onRetry={ignore}
    {...props}
  />
);
const pills = () => screen.getAllByTestId(/timeframe/).map((pill) => pill.textContent);
const rows = () => screen.getAllByTestId(/^social\.record\.metric/).map((row) => row.textContent);

afterEach(() => jest.restoreAllMocks());

test('each form has its own order and pills', async () => {
  const onTimeframeChange = jest.fn();
  const { rerender } = await renderSettled(<Summary data={data} {...{ onTimeframeChange }} />);
  expect(pills()).toEqual(['1D', '7D', '30D', 'All']);
  expect(rows().slice(0, 3)).toEqual([
    'Net P&L+$1.2K',
    'resolvedCalls12',
    'hitRateBased on 12 resolved calls62.5%',
  ]);
  expect(screen.getByLabelText('Trading volume $25.0K')).toBeVisible();
  fireEvent.click(screen.getByLabelText('Seven day Record'));
  expect(onTimeframeChange).toHaveBeenCalledWith('7D');

  rerender(<Summary data={data} embedded />);
  expect(rows()[3]).toBe('Net P&L+$1.2K');
  rerender(<Summary data={data} profileLayout />);
  expect(pills()).toEqual(['7D', '30D', 'All']);
  expect(screen.getByText('Track record')).toBeVisible();
  rerender(<Summary data={data} profileLayout timeframe="1D" />);
  expect(pills()).toHaveLength(4);
});

test.each([
  ['building', 'Building'],
  ['unavailable', 'Unavailable'],
])('a figure that is %s is not told as a zero', async (availability, text) => {
  const { publicNetPnl } = data.metrics;
  const unknown = publicRecord({ publicNetPnl: { ...publicNetPnl, value: 0, availability } });
  await renderSettled(<Summary data={unknown} />);
  expect(rows()[0]).toBe(`Net P&L${text}`);
});

test('a failure can be tried again, and what does not exist says so', async () => {
  const onRetry = jest.fn();
  const { rerender } = await renderSettled(<Summary isError {...{ onRetry }} />);
  fireEvent.click(screen.getByText('Try again'));
  expect(onRetry).toHaveBeenCalled();
  rerender(<Summary />);
  expect(screen.getByTestId('social.record.none')).toBeVisible();
});

test('each timeframe counts as seen once', async () => {
  const track = jest.spyOn(tracking, 'track');
  const seen = () =>
    track.mock.calls.map(([event, facts]) => [event, facts?.timeframe, facts?.state, facts?.identity_kind]);
  const { rerender } = await renderSettled(<Summary isLoading />);
  expect(seen()).toEqual([]);
  for (const props of [{ data }, { data, timeframe: '30D' }, { data }, { isError: true }] as const) {
    rerender(<Summary {...props} />);
  }
  expect(seen()).toEqual([
    ['social_public_record_viewed', '7d', 'loaded', 'wallet'],
    ['social_public_record_viewed', '30d', 'loaded', 'wallet'],
    ['social_public_record_viewed', '7d', 'error', 'wallet'],
  ]);
});
