/*
 * Pins down which address an event leads to, which platforms count as supported and how a lone
 * market is wrapped as an event. Each case overrides a few fields of a fixture event, so a path
 * such as /prediction/e1 shows the fixture's own slug.
 */
import type { UnifiedEvent } from '@/core/predictions/unifiedRecords';
import { aMarket, anEvent } from './market.fixture';
import { getUnifiedNavigationPath, isSupportedUnifiedPlatform, unifiedMarketToEvent } from './platformRules';

/**
 * Puts the game's id under refs, where readGameId looks first.
 */
const game = (refs: Record<string, string>): UnifiedEvent['platformIds'] => ({
  platform: 'polymarket',
  platformId: 'e1',
  refs,
});

// Slashes, spaces and question marks are escaped, so '../settings?a=1' stays a single path
// segment. A gameId of 42 counts for the sports variant but not for 'custom', and null falls back
// to the slug.
test.each<[string, Partial<UnifiedEvent>]>([
  ['/prediction/rain', { slug: 'rain' }],
  ['/prediction/rain', { slug: 'rain', platform: undefined }],
  ['/prediction/..%2Fsettings%3Fa%3D1', { slug: '../settings?a=1' }],
  ['/sports/game/nba%2F7', { platformIds: game({ gameId: 'nba/7' }) }],
  ['/sports/game/42', { variant: 'sports', variantData: { gameId: 42 } }],
  ['/prediction/e1', { variant: 'sports', variantData: { gameId: null as never } }],
  ['/prediction/e1', { variant: 'custom', variantData: { gameId: 42 } }],
  ['/hip4/7', { platform: 'hyperliquid', id: 'hyperliquid:7' }],
  ['/hip4/btc%20up', { platform: 'hyperliquid', id: '7', slug: 'btc up' }],
  ['/hip4/7', { platform: 'hyperliquid', id: '7', slug: '' }],
  ['/prediction/kalshi:FED', { platform: 'kalshi', id: 'kalshi:FED:1' }],
  ['/prediction/..%2Fx:a%2Fb', { platform: '../x', id: 'a/b' }],
])('%s opens %j', (path, fields) => {
  expect(getUnifiedNavigationPath(anEvent(fields))).toBe(path);
});

// The comparison is case-sensitive, so 'Polymarket' is refused while an empty or absent name
// passes.
test('events of two venues are shown, and old ones that name none', () => {
  const platforms = ['polymarket', 'hyperliquid', '', undefined, 'kalshi', 'Polymarket'];
  expect(platforms.map(isSupportedUnifiedPlatform)).toEqual([true, true, true, true, false, false]);
});

test('a market that was found on its own becomes an event of one', () => {
  // Empty texts, not absent fields, must trigger the fallbacks for id and slug.
  const market = aMarket({ slug: '', eventId: '', status: 'resolved', volume: 7 });
  expect(unifiedMarketToEvent(market)).toMatchObject({
    id: 'polymarket:m1',
    slug: 'm1',
    title: 'Will it rain?',
    status: 'closed',
    volume: 7,
    markets: [market],
  });
  expect(unifiedMarketToEvent(aMarket())).toMatchObject({ id: 'polymarket:e1', status: 'active' });
});
