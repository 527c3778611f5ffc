import { act, fireEvent, render, screen } from '@testing-library/react';
import type { ReactElement } from 'react';
import * as v from 'valibot';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { aMarket, anEvent } from '@/core/markets/market.fixture';
import { FreshEventRecord, UnifiedEventRecord } from '@/core/predictions/unifiedRecords';
import { useLiveOddsStore } from '@/core/realtime/liveOdds/liveOddsStore';
import { CompactMarketCard, type CompactMarketCardProps } from './CompactMarketCard';
import { CompactMarketCardSkeleton, CompactMarketCardSkeletonList } from './CompactMarketCardSkeleton';
import { MarketCardCell, StableRefsContext } from './MarketCardCell';

const pressed: string[] = [];

/** Icons and the motion setting arrive a moment after the first drawing. */
const draw = (element: ReactElement) => act(async () => render(element));

const show = (fields: Partial<CompactMarketCardProps> = {}) =>
  draw(
    <CompactMarketCard
      event={anEvent({
        markets: [
          aMarket({
            outcomes: [
              ['Yes', 0.2],
              ['No', 0.8],
            ],
            oneDayPriceChange: 0.03,
          }),
        ],
      })}
      index={0}
      onPress={({ id }) => pressed.push(`open ${id}`)}
      onOutcomePress={(_, { label, tokenId, probability, price }) =>
        pressed.push([label, tokenId, probability, price].join(' '))
      }
      {...fields}
    />,
  );
const outcomes = () => screen.getAllByRole('button', { name: /chance|View market/ });
const quote = (tokenId: string, bestBid: number, bestAsk: number) =>
  act(() => useLiveOddsStore.getState().updatePrices(new Map([[tokenId, { tokenId, bestBid, bestAsk }]])));

beforeEach(() => {
  pressed.length = 0;
  useLiveOddsStore.getState().clear();
});

test('Yes stands first, each side shows its own price and move, and a press buys that side only', async () => {
  await show();
  expect(outcomes().map(({ textContent }) => textContent)).toEqual(['Yes20¢▲ 3¢', 'No80¢▼ 3¢']);
  expect(outcomes()[1]).toHaveAccessibleName('No, 80% chance. Review trade');
  fireEvent.click(screen.getByRole('button', { name: /^No/ }));
  fireEvent.click(screen.getByRole('link', { name: 'Rain' }));
  expect(pressed).toEqual(['No b 0.8 1.25', 'open polymarket:e1']);
});

test.each([
  [{ volume24h: 41_800, volume: 1_050_000 }, '$41.8K 24h vol'],
  [{ volume: 1_050_000 }, '$1.1M vol'],
])('of %j the card says which volume it is', async (volumes, text) => {
  await show({ event: anEvent({ volume24h: undefined, ...volumes }) });
  expect(screen.getByText(text, { exact: false })).toBeVisible();
});

test('a live price is shown with its move and handed over alike; a card that is not live stands still', async () => {
  const { unmount } = await show();
  quote('a', 0.3, 0.32);
  expect(outcomes()[0]).toHaveTextContent('31¢▲ 14¢');
  fireEvent.click(screen.getByRole('button', { name: /^Yes/ }));
  expect(pressed).toEqual(['Yes a 0.31 3.23']);
  unmount();
  await show({ liveEnabled: false });
  const before = outcomes()[0]?.textContent;
  quote('a', 0.5, 0.52);
  expect(outcomes()[0]?.textContent).toBe(before);
});

test('nothing can be bought in a market that is closed, or decided since it was loaded', async () => {
  const { unmount } = await show({ event: anEvent({ markets: [aMarket({ tradingActive: false })] }) });
  for (const outcome of outcomes()) expect(outcome).toBeDisabled();
  unmount();
  await show();
  const verdict = {
    market: '0xc1',
    assetIds: ['a', 'b'],
    winningAssetId: 'b',
    winningOutcome: 'No',
    updatedAt: 1,
  };
  act(() => useLiveOddsStore.getState().resolveMarket(verdict));
  for (const outcome of outcomes()) expect(outcome).toBeDisabled();
  expect(outcomes()[1]).toHaveTextContent('100¢');
});

test('what has ended since it was read opens the market instead of buying', async () => {
  const endDate = new Date(Date.now() - 3_600_000).toISOString();
  const { unmount } = await show({ event: anEvent({ endDate, markets: [aMarket()] }) });
  fireEvent.click(screen.getByRole('button', { name: 'Yes, View market' }));
  expect(pressed).toEqual(['open polymarket:e1']);
  unmount();
  const listed = v.parse(FreshEventRecord, anEvent({ endDate, markets: [aMarket()] }));
  await show({ event: v.parse(UnifiedEventRecord, listed) });
  fireEvent.click(screen.getByRole('button', { name: /^Yes.*Review trade$/ }));
  expect(pressed).toHaveLength(2);
  expect(pressed[1]).toMatch(/^Yes a/);
});

test('without a way to buy, outcomes open the market', async () => {
  await show({ onOutcomePress: undefined, event: anEvent({ markets: [aMarket({ status: 'closed' })] }) });
  fireEvent.click(screen.getByRole('button', { name: 'Yes, View market' }));
  expect(pressed).toEqual(['open polymarket:e1']);
});

test('the bookmark is saved without opening the card', async () => {
  const changes: boolean[] = [];
  await show({ onBookmarkChange: (_, isBookmarked) => changes.push(isBookmarked) });
  fireEvent.click(screen.getByRole('button', { name: 'Save to watchlist' }));
  expect(useBookmarksStore.getState().isBookmarked('market:e1')).toBe(true);
  fireEvent.click(screen.getByRole('button', { name: 'Remove from watchlist' }));
  expect([changes, pressed]).toEqual([[true, false], []]);
});

test("a list's cell uses the newest handlers without being drawn again", async () => {
  const refs = {
    onEventPressRef: { current: null },
    onOutcomePressRef: { current: (() => undefined) as unknown },
  };
  const cell = <MarketCardCell item={anEvent()} index={0} />;
  await draw(<StableRefsContext value={refs as never}>{cell}</StableRefsContext>);
  fireEvent.click(screen.getByRole('link', { name: 'Rain' }));
  refs.onOutcomePressRef.current = (_: unknown, { label }: { label: string }) => pressed.push(label);
  fireEvent.click(screen.getByRole('button', { name: /^Yes/ }));
  expect(pressed).toEqual(['Yes']);
  expect(() => render(cell)).toThrow('useStableRefsContext must be used within StableRefsContext.Provider');
});

test('placeholders stand where the card will', async () => {
  const { container, unmount } = await draw(<CompactMarketCardSkeleton presentation="list" />);
  const count = () => container.querySelectorAll('[aria-hidden="true"]').length;
  expect(count()).toBe(3 + 2 + 1 + 2 + 1);
  unmount();
  await draw(<CompactMarketCardSkeletonList />);
  expect(screen.getAllByTestId('prediction.marketCard.skeleton')).toHaveLength(3);
});
