import { renderHook } from '@testing-library/react';
import { useUnistyles } from 'react-native-unistyles';
import type { SocialPost } from '@/core/social/records/postRecords';
import { hubGame, sportsMarket } from '@/core/sports/hubGame.fixture';
import { setAppLanguage } from '@/ui/language';
import { socialPost } from '../postSample.fixture';
import { getMarketTerms, getSocialFeedMarketAccessibilityLabel, type MarketFigures } from './marketTexts';
import { getSocialFeedOutcomeLabel } from './outcomeLabel';
import { describePostPick, getShareText } from './postTexts';
import { useSideColor } from './useSideColor';
import { getGameEventId } from './useSocialFeedSportsGame';

type Changes = Parameters<typeof socialPost>[0];

const figures = (post: Changes = {}, changes: Partial<MarketFigures> = {}): MarketFigures => ({
  post: socialPost(post),
  entryProbability: 0.424,
  currentProbability: 0.5,
  currentPriceLoading: false,
  outcomeResult: null,
  ...changes,
});

const thesis = { postType: 'market_thesis', thesisType: 'leaning_yes' } as const;

test.each<[string, Changes, Partial<MarketFigures>, string[]]>([
  ['a trade', {}, {}, ['ENTRY Entry 42¢', 'CURRENT Now 50¢']],
  ['a sale', { tradeRef: { action: 'SELL' } }, {}, ['EXIT Exit 42¢', 'CURRENT Now 50¢']],
  ['a win', {}, { outcomeResult: 'won' }, ['ENTRY Entry 42¢', 'CURRENT Now 100¢']],
  ['a loss', {}, { outcomeResult: 'lost' }, ['ENTRY Entry 42¢', 'CURRENT Now 0¢']],
  ['a price above 1', {}, { currentProbability: 1.2 }, ['ENTRY Entry 42¢', 'CURRENT Now 100¢']],
  [
    'a price on its way',
    {},
    { currentProbability: null, currentPriceLoading: true },
    ['ENTRY Entry 42¢', 'CURRENT Loading current price…'],
  ],
  [
    'no price',
    {},
    { currentProbability: Number.NaN },
    ['ENTRY Entry 42¢', 'CURRENT Current price unavailable'],
  ],
  [
    'a paused market',
    { marketRef: { isTradable: false, status: 'paused' } },
    { currentProbability: undefined },
    ['ENTRY Entry 42¢', 'CURRENT Trading paused'],
  ],
  ['a thesis', thesis, {}, ['THESIS Snapshot 42¢', 'Position Not attached']],
  [
    'a thesis with a position',
    { ...thesis, positionAttachment: { sizeVisibility: 'bucket', sizeBucket: '<$100' } },
    {},
    ['THESIS Snapshot 42¢', 'Position <$100'],
  ],
])('the terms of %s', (_name, post, changes, expected) => {
  const terms = getMarketTerms(figures(post, changes)).map(({ heading, value }) => `${heading} ${value}`);
  expect(terms).toEqual([...expected, 'TAILS 0']);
});

test.each<[Changes, Partial<MarketFigures>, string]>([
  [{}, {}, 'Bought Yes. Amount $250. Entry 42¢. Now 50¢. polymarket. Open'],
  [
    { tradeRef: { action: 'SELL' }, metrics: { tails: 1234 } },
    { outcomeResult: 'won' },
    'Sold Yes. Amount $250. Exit 42¢. Now 100¢. Resolved. polymarket. Open. 1234 tails',
  ],
  [thesis, {}, 'Leaning Yes. Snapshot 42¢. Now 50¢. Position not attached. polymarket. Open'],
  [
    { ...thesis, thesisType: 'context_only' },
    {},
    'Context only. Shared for context, not scored as a call. polymarket. Open',
  ],
  [{ tradeCard: null }, {}, 'polymarket. Open'],
])('%# what is heard of a market card', (post, changes, expected) => {
  const label = getSocialFeedMarketAccessibilityLabel({ ...figures(post, changes), statusLabel: 'Open' });
  expect(label).toBe(`Will it rain in Oslo?. ${expected}`);
});

test.each([
  ['Yes', 'YES', 'Los Angeles Lakers', 'Los Angeles Lakers'],
  ['No', 'NO', 'Los Angeles Lakers', 'Not Los Angeles Lakers'],
  [' yes ', 'YES', 'Draw (Team A vs. Team B)', 'Draw'],
  ['Yes', 'YES', 'Yes', 'Yes'],
  ['Over 2.5', 'YES', 'Los Angeles Lakers', 'Over 2.5'],
] as const)('%s of a game’s market, traded as %s and titled %s, reads %s', (label, side, title, expected) => {
  const post = socialPost({
    tradeRef: { conditionId: '0xm', side },
    tradeCard: { outcomeLabel: label, side },
  });
  const market = sportsMarket('m', { groupItemTitle: title });
  const game = hubGame({ markets: [sportsMarket('other', { groupItemTitle: 'Other' }), market] });
  expect(getSocialFeedOutcomeLabel(post, game)).toBe(expected);
  expect(getSocialFeedOutcomeLabel(post, null).toLowerCase()).toBe(label.trim().toLowerCase());
});

test.each([
  ['leaning_yes', 'Yes', 'Los Angeles Lakers', 'up'],
  ['leaning_no', 'No', 'Not Los Angeles Lakers', 'down'],
  ['context_only', '', '', 'up'],
] as const)('a thesis takes its side by its words alone: %s', (thesisType, plain, ofGame, tone) => {
  const post = socialPost({
    postType: 'market_thesis',
    thesisType,
    tradeRef: null,
    tradeCard: null,
    marketRef: { conditionId: '0xm' },
  });
  const game = hubGame({ markets: [sportsMarket('m', { groupItemTitle: 'Los Angeles Lakers' })] });
  expect(getSocialFeedOutcomeLabel(post, null)).toBe(plain);
  expect(getSocialFeedOutcomeLabel(post, game)).toBe(ofGame);
  const { result } = renderHook(() => [useSideColor(post, null), useUnistyles().theme.colors[tone]]);
  expect(result.current[0]).toBe(result.current[1]);
  const summary = getShareText({ ...post, commentary: null }, plain).split('\n')[0];
  expect(summary).toBe(plain ? `Leaning ${plain}` : 'Shared market context');
});

test('who picked the draw has its colour in every language', async () => {
  const post = socialPost({ tradeRef: { conditionId: '0xm' }, tradeCard: { outcomeLabel: 'Yes' } });
  const game = hubGame({ markets: [sportsMarket('m', { groupItemTitle: 'Draw (Team A vs. Team B)' })] });
  const readColor = () => renderHook(() => useSideColor(post, game)).result.current;
  const color = readColor();
  await setAppLanguage('es');
  expect([getSocialFeedOutcomeLabel(post, game), readColor()]).toEqual(['Empate', color]);
  expect(getSocialFeedOutcomeLabel(post, null)).toBe('Sí');
  await setAppLanguage('en');
});

test.each<[Partial<SocialPost['marketRef']> & { product?: string }, string | undefined]>([
  [{ title: 'Team A vs. Team B' }, 'polymarket:rain-in-oslo'],
  [{ title: 'Will Oslo win on 2026-05-01?' }, 'polymarket:rain-in-oslo'],
  [{ category: ' Sports ' }, 'polymarket:rain-in-oslo'],
  [{}, undefined],
  [{ category: 'sports', slug: ' ' }, undefined],
  [{ category: 'sports', gameId: ' 123 ' }, undefined],
  [{ category: 'sports', product: 'sports' }, undefined],
])('the event that is asked for the game of %j', ({ product = 'prediction', ...marketRef }, eventId) => {
  expect(getGameEventId(socialPost({ product, marketRef }))).toBe(eventId);
});

test('the pick says what the author did, and a shared link too', () => {
  const pick = (post: Changes, result: MarketFigures['outcomeResult'] = null) =>
    describePostPick(socialPost(post), 'Yes', result);
  expect([pick({}), pick({}, 'won'), pick({}, 'lost'), pick({}, 'resolved')]).toEqual([
    'Bought Yes',
    'Won on Yes',
    'Lost on Yes',
    'Resolved Yes',
  ]);
  expect(pick({ tradeRef: { action: 'SELL' } }, 'won')).toBe('Sold Yes');
  expect(pick(thesis)).toBe('Leaning Yes');
  expect(pick({ ...thesis, thesisType: 'context_only' })).toBe('Context only');

  const share = (post: Changes) => getShareText(socialPost(post), 'Yes').split('\n')[0];
  expect(share({})).toBe('Bought Yes');
  expect(share({ commentary: ' Wet. ' })).toBe('Wet.');
  expect(share({ commentary: '  ', tradeCard: null })).toBe('Shared market context');
});
