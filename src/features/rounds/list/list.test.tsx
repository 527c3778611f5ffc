import '@shopify/flash-list/jestSetup';
import { startFastClock } from '@test/clock';
import { renderApp } from '@test/renderApp';
import { startTestApp } from '@test/testApp';
import { act, fireEvent, screen, waitFor } from '@testing-library/react';
import { queryClient } from '@/core/query';
import { Text } from '@/ui/text/Text';
import { upOrDownWS } from '../live/upOrDownWS';
import { UpOrDownDiscoveryContent } from './UpOrDownDiscoveryContent';
import { UpOrDownListScreen } from './UpOrDownListScreen';

const cards = () =>
  screen.queryAllByTestId(/^upOrDown\.card\.[A-Z]+:/).map(({ dataset }) => dataset.testid?.split('.')[2]);
const press = (id: string, place = 0) =>
  fireEvent.click(screen.getAllByTestId(`upOrDown.${id}`)[place] as Element);

test('rounds are chosen by length and by coin, and saved ones have a place of their own', async () => {
  const { pathname } = await renderApp(<UpOrDownListScreen isActive />);
  await waitFor(() => expect(cards()).toEqual(['BTC:5m', 'ETH:5m', 'SOL:5m', 'XRP:5m']));
  expect(screen.queryByTestId('upOrDown.view.saved')).toBeNull();
  press('card.save', 1);
  press('view.BTC');
  await waitFor(() => expect(cards()).toEqual(['BTC:5m', 'BTC:15m', 'BTC:1h', 'BTC:4h', 'BTC:daily']));
  press('view.saved');
  await waitFor(() => expect(cards()).toEqual(['ETH:5m']));
  press('card.down');
  await waitFor(() => expect(pathname()).toMatch(/^\/up-or-down\/eth-updown-5m-\d+$/));
});

const noRounds = { kind: 'error', path: /\/up-or-down\/live$/, times: Number.POSITIVE_INFINITY } as const;

test('without an answer the list says so and asks again; what it has, it keeps', async () => {
  startFastClock();
  const { sandbox } = await startTestApp({ user: 'guest' });
  sandbox.faults.add(noRounds);
  await renderApp(<UpOrDownListScreen isActive />);
  expect(await screen.findByText('The rounds didn’t load')).toBeVisible();
  sandbox.faults.clear();
  press('list.retry');
  await waitFor(() => expect(cards()).toHaveLength(4));

  sandbox.faults.add(noRounds);
  await act(() => queryClient.refetchQueries({ queryKey: ['up-or-down', 'live-markets'] }));
  expect(await screen.findByText('Could not refresh. Showing the last rounds.')).toBeVisible();
  expect(cards()).toHaveLength(4);
});

test('the coins’ prices are followed only while their venue is shown', async () => {
  const COINS = ['BTC', 'ETH', 'SOL', 'XRP', 'HYPE', 'BNB', 'DOGE'];
  const [follow, leave] = [
    jest.spyOn(upOrDownWS, 'subscribeToMarkets'),
    jest.spyOn(upOrDownWS, 'unsubscribeFromMarkets'),
  ];
  const content = (isActive: boolean) => (
    <UpOrDownDiscoveryContent isActive={isActive} PriceMarkets={() => <Text>Gold above 3,800</Text>} />
  );
  const { rerender } = await renderApp(content(false), { user: 'guest' });
  expect(follow).not.toHaveBeenCalled();
  rerender(content(true));
  await waitFor(() => expect(follow).toHaveBeenCalledWith(COINS));
  press('venueSelector.hyperliquid');
  expect(await screen.findByText('Gold above 3,800')).toBeVisible();
  expect(leave).toHaveBeenCalledWith(COINS);
  expect(cards()).toEqual([]);
  follow.mockClear();
  press('venueSelector.polymarket');
  await waitFor(() => expect(follow).toHaveBeenCalledWith(COINS));
});
