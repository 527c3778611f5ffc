import { hubGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { setAppLanguage } from '@/ui/language';
import { socialPost } from '../postSample.fixture';
import { describeSharedTrade } from './sharedTrade';

const market = { price: 0.55, game: null };

test('a shared trade is its author’s, with the token that they traded', () => {
  const post = socialPost({ tradeRef: { side: 'NO' }, tradeCard: { price: 40, outcomeLabel: 'Rain' } });
  expect(describeSharedTrade(post, market)).toMatchObject({
    authorName: 'Ada Lund',
    authorHandle: 'ada',
    outcome: 'Rain',
    side: 'BUY',
    price: 0.4,
    currentPrice: 0.55,
    tokenId: '222',
    timestamp: Date.parse('2026-03-01T11:59:00Z') / 1000,
    predictionEventId: 'polymarket:rain-in-oslo',
    route: { type: 'socialPost', postId: post.id },
    shareId: post.id,
  });
});

test.each([
  ['a lean', { postType: 'market_thesis', thesisType: 'leaning_yes' } as const],
  ['context', { thesisType: 'context_only' } as const],
  ['a note', { tradeCard: null }],
])('%s is no trade', (_name, changes) => {
  expect(describeSharedTrade(socialPost(changes), market)).toBeUndefined();
});

test('the card names the outcome in English, whatever the app speaks', async () => {
  await setAppLanguage('es');
  const draw = sportsMarket('m', { groupItemTitle: 'Draw (Team A vs. Team B)', conditionId: '0xabc' });
  const game = hubGame({ markets: [draw] });
  expect(describeSharedTrade(socialPost(), { price: 0.55, game })?.outcome).toBe('Draw');
  await setAppLanguage('en');
});
