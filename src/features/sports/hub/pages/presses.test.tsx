import { renderAppHook } from '@test/renderAppHook';
import { hubGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { openSportsBetSlipInputAction } from '../../markets/openSportsBetSlip';
import { useDiscoveryPresses } from './useDiscoveryPresses';

const mockPush = jest.fn();
const mockTrack = jest.fn();
jest.mock('@/frame/navigationGuard', () => ({
  useSimpleNavigationGuard: () => ({ push: mockPush }),
  runGuarded: (_: number, navigate: () => unknown) => navigate(),
}));
jest.mock('@/core/analytics', () => ({
  ...jest.requireActual('@/core/analytics'),
  trackCta: (...event: unknown[]) => mockTrack(...event),
}));
jest.mock('../../markets/openSportsBetSlip', () => ({
  ...jest.requireActual('../../markets/openSportsBetSlip'),
  openSportsBetSlipInputAction: jest.fn(),
}));
afterEach(() => jest.clearAllMocks());

const start = async () =>
  (await renderAppHook(() => useDiscoveryPresses(), { user: 'guest' })).result.current;

test('a quick bet opens the bet slip on the pressed side, or the game where there is nothing to bet on', async () => {
  const { onQuickBet } = await start();
  const market = sportsMarket('m');
  const game = hubGame({ markets: [market] });
  onQuickBet(game, 'away');
  expect(jest.mocked(openSportsBetSlipInputAction).mock.calls).toMatchObject([
    [{ game, market, initialSide: 'NO' }],
  ]);
  const properties = { game_id: '7', league: 'nba', team_side: 'away', location: 'sports_discovery' };
  expect(mockTrack).toHaveBeenCalledWith('sports', 'quick_bet_clicked', properties);
  expect(mockPush).not.toHaveBeenCalled();

  onQuickBet(hubGame({ gameId: 'a/b' }), 'home');
  expect(mockPush).toHaveBeenCalledWith('/sports/game/a%2Fb');
  expect(openSportsBetSlipInputAction).toHaveBeenCalledTimes(1);
});

test('markets and hot events lead to their game, else to their own page', async () => {
  const { onMarketPress, onHotEventPress } = await start();
  const event = { id: 'e', title: 'Cup', markets: [] };
  onMarketPress(sportsMarket('m', { gameId: '7', slug: 'cup' }));
  onMarketPress(sportsMarket('m', { slug: 'cup' }));
  onMarketPress(sportsMarket('m'));
  onHotEventPress({ ...event, gameId: '7' });
  onHotEventPress({ ...event, slug: 'cup' });
  onHotEventPress(event);
  expect(mockPush.mock.calls.flat()).toEqual([
    '/sports/game/7',
    '/prediction/cup',
    '/prediction/0xm',
    '/sports/game/7',
    '/prediction/cup',
    '/prediction/e',
  ]);
});
