import { renderApp } from '@test/renderApp';
import { act, screen, waitFor } from '@testing-library/react';
import { backendHip4EventsQueryKey } from '@/core/hyperliquid/catalog/catalogQueries';
import { aHip4Event } from '@/core/hyperliquid/catalog/hip4Event.fixture';
import { useHyperliquidStore } from '@/core/hyperliquid/marketData/marketStore';
import { queryClient } from '@/core/query';
import { OutcomeList } from './OutcomeList';

const ignore = () => undefined;

test('the likeliest outcome is the one that costs most now, wherever the catalogue lists it', async () => {
  const unpriced = { prices: [null, null] as const };
  const event = aHip4Event({ markets: [unpriced, unpriced, unpriced] });
  await renderApp(
    <OutcomeList event={event} chosenId={null} isOver={false} onSelect={ignore} onOrderBookPress={ignore} />,
    { user: 'guest' },
  );
  expect(screen.queryByText(/Most likely/)).toBeNull();
  const priced = { '#50': { markPx: 0.2 }, '#60': { markPx: 0.7 }, '#70': { markPx: 0.1 } };
  act(() => useHyperliquidStore.getState().setSpotAssetContexts(priced));
  expect(screen.getByTestId('hip4.outcome.6')).toHaveTextContent('70%Most likely');
  expect(screen.getAllByText(/Most likely/)).toHaveLength(1);
});

test('a live chance that nobody renews gives way to what the catalogue says next', async () => {
  const event = aHip4Event({ markets: [{ prices: ['0.4', '0.6'] }, { prices: ['0.3', '0.7'] }] });
  const readCatalog = (updatedAt: number) =>
    queryClient.setQueryData(
      backendHip4EventsQueryKey(),
      { events: [event], isPartial: false },
      { updatedAt },
    );
  await renderApp(
    <OutcomeList event={event} chosenId={null} isOver={false} onSelect={ignore} onOrderBookPress={ignore} />,
    { user: 'guest' },
  );
  readCatalog(Date.now() - 30_000);
  act(() => useHyperliquidStore.getState().setSpotAssetContext('#50', { markPx: 0.52 }));
  expect(screen.getByTestId('hip4.outcome.5')).toHaveTextContent('52%');
  readCatalog(Date.now() + 30_000);
  await waitFor(() => expect(screen.getByTestId('hip4.outcome.5')).toHaveTextContent('40%'));
});
