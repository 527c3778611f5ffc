/*
 * Checks the cards made from public content: somebody's trade, a profile and a market. Each test
 * feeds a factory one small base object with a few changes and compares the printed texts, so the
 * expected strings also fix rounding, units and fallbacks. Many cases hold incomplete or odd
 * input, such as missing prices, blank labels and dates that can't be read, for which a card must
 * still come out.
 */
import { createMarketSignalShareCard, type MarketSignalShareInput } from './marketSignalCard';
import { createSocialProfileShareCard } from './socialProfileCard';
import { createSocialTradeShareCard, type SocialTradeShareInput } from './socialTradeCard';

/**
 * A purchase at 0.40 that now stands at 0.60, a gain of 50 %. The cases below change the side or
 * one of the two prices.
 */
const post: SocialTradeShareInput = {
  authorName: 'Ann',
  authorHandle: 'ann',
  marketTitle: 'Will it rain?',
  outcome: 'Yes',
  side: 'buy',
  price: 0.4,
  currentPrice: 0.6,
  timestamp: 1_780_000_000,
};

// The last two columns hold value, label and tone of the hero and of the event's result. A price
// of 0.24 against 0.40 is a loss of 40 %. With no current price there is no return yet, so the
// payout 1 / 0.4 = 2.5× is shown. A sale shows the price it was sold at, and without any price
// only the outcome is left. The side is given in both upper and lower case, and both must count as
// a sale.
test.each<[string, Partial<SocialTradeShareInput>, string, string, string]>([
  ['a gain', {}, "Ann's P&L", '+50.00% Live return up', '+50.00% Price return up'],
  ['a loss', { currentPrice: 0.24 }, "Ann's P&L", '-40.00% Live return down', '-40.00% Price return down'],
  [
    'a fresh pick',
    { currentPrice: null },
    "Ann's call",
    '2.5× Payout if correct neutral',
    '2.5× Payout if correct neutral',
  ],
  ['a sale', { side: 'SELL' }, "Ann's P&L", '40¢ Sell price neutral', '40¢ Sell price neutral'],
  [
    'a sale at no price',
    { side: 'sell', price: null },
    "Ann's call",
    'Yes Outcome neutral',
    'Yes Outcome neutral',
  ],
  ['no price', { price: null }, "Ann's call", 'Yes Outcome neutral', 'Yes Outcome neutral'],
])("somebody's trade: %s", (_name, changes, headline, hero, result) => {
  const card = createSocialTradeShareCard({ ...post, ...changes });
  const figures = [card.hero, card.event?.result];
  expect(card.headline).toBe(headline);
  expect(figures.map((one) => `${one?.value} ${one?.label} ${one?.tone}`)).toEqual([hero, result]);
});

test("somebody's trade says when and at what price", () => {
  // A null `username` in the options doesn't erase the author's handle.
  const card = createSocialTradeShareCard(post, { username: null });
  expect(card).toMatchObject({
    username: 'ann',
    subtitle: 'Picked Yes at 40¢',
    movement: { from: '40¢', to: '60¢' },
    messageBody: 'Bought Yes at 40¢ on Nuvra.',
    event: { entry: { price: 0.4, timestamp: 1_780_000_000 }, chance: 0.6, status: 'Bought' },
  });
  expect(card.event?.metrics.map(({ label, value }) => `${label} ${value}`)).toEqual([
    'Position Yes',
    'Bought at 40¢',
    'Current 60¢',
  ]);
  // A sale closes a position, so its price must not appear as an entry.
  expect(createSocialTradeShareCard({ ...post, side: 'SELL' }).event?.entry).toBeUndefined();
});

// The event id carries its source as a prefix. For `polymarket:` the remainder becomes the slug of
// the round; for `hyperliquid:` there must be none.
test('the round of a post is found by its event', () => {
  // Without a current price the round shows the bought price in both places, hence 40¢ twice.
  const round = { marketTitle: 'Bitcoin Up or Down - 5 PM', outcome: 'Up', currentPrice: undefined };
  const route = { type: 'socialPost', postId: '1' } as const;
  // Returns the whole round and not just its slug, so that the metrics can be compared too.
  const slugOf = (predictionEventId: string) =>
    createSocialTradeShareCard({ ...post, ...round, route, predictionEventId }).upOrDown;
  expect(slugOf('polymarket:btc-5pm')).toMatchObject({
    slug: 'btc-5pm',
    metrics: [
      { label: 'Bought at', value: '40¢' },
      { label: 'Current', value: '40¢' },
    ],
  });
  // The optional access accepts a round without a slug as well as no round at all.
  expect(slugOf('hyperliquid:btc')?.slug).toBeUndefined();
});

// A generic soccer ball is no picture worth showing, however its name is separated, capitalised or
// escaped. In the fourth case `%-s` is not a valid escape and would make `decodeURIComponent`
// throw, yet the picture must still be recognised. Any other address comes back exactly as given,
// with its escapes intact.
test.each([
  ['https://a.b/soccer_ball.png', undefined],
  ['https://a.b/My%20Soccer%20Ball.png', undefined],
  ['https://a.b/Soccer%2DBall.png', undefined],
  ['https://a.b/100%-soccer-ball.png', undefined],
  ['https://a.b/a%20b.png', 'https://a.b/a%20b.png'],
  ['', undefined],
])('the picture %s', (imageUrl, shown) => {
  expect(createSocialTradeShareCard({ ...post, imageUrl }).imageUrl).toBe(shown);
});

// A single trade is written in the singular, and thousands get a separator.
test('a profile groups its counts', () => {
  const counts = { publicTrades: 1, followers: 1, following: 0, tails: 1234 };
  expect(createSocialProfileShareCard({ displayName: 'Ann', username: 'ann', ...counts })).toMatchObject({
    subtitle: '@ann',
    hero: { value: '1 trade', label: '1 followers' },
    secondaryPill: '1,234 copies',
  });
});

/**
 * The likelier outcome stands second and the category has spaces around it, so the tests notice if
 * the order is taken over unsorted or the text is not trimmed.
 */
const market: MarketSignalShareInput = {
  slug: 'rain',
  question: 'Will it rain?',
  category: ' weather ',
  volume: 1_200_000,
  closesAt: '2026-06-05T12:00:00Z',
  outcomes: [
    { label: 'No', probability: 0.36 },
    { label: 'Yes', probability: 0.64, tokenId: 'yes' },
  ],
};

const resolved = { status: 'resolved', resolvedAt: '2026-06-05T12:00:00Z' };
/**
 * Makes outcomes named O0, O1 and so on after their position, so an expected label tells which
 * entry was picked.
 */
const settled = (...probabilities: number[]) =>
  probabilities.map((probability, index) => ({ label: `O${index}`, probability }));

// The columns are the changes, the status line, the hero and the message. A date that can't be
// parsed is dropped from the status. A stance enters the message only with a possible price, so
// 0.3 counts and 30 does not, and a resolved market ignores it. A blank label removes its outcome;
// with none left the hero is a dash with an empty label, hence the trailing space. Equal parts of
// 0.5 have no final outcome, so the first one leads and there is no message.
test.each<[string, Partial<MarketSignalShareInput>, string, string, string | undefined]>([
  ['live', {}, 'LIVE · ENDS JUN 5, 2026', '64% Yes', 'The crowd says Yes 64%.'],
  ['without a date', { closesAt: 'soon' }, 'LIVE', '64% Yes', 'The crowd says Yes 64%.'],
  [
    'with a stance',
    { stance: { outcome: 'No', entryPrice: 0.3 }, closesAt: null },
    'LIVE',
    '64% Yes',
    "I'm on No on Nuvra. The crowd says Yes 64%.",
  ],
  [
    'with a stance at an impossible price',
    { stance: { outcome: 'No', entryPrice: 30 }, status: 'awaiting_resolution' },
    'AWAITING RESOLUTION',
    '64% Yes',
    'The crowd says Yes 64%.',
  ],
  [
    'without outcomes',
    { outcomes: [{ label: ' ', probability: 1 }], closesAt: null },
    'LIVE',
    '— ',
    undefined,
  ],
  [
    'resolved',
    { ...resolved, outcomes: settled(0, 1), stance: { outcome: 'O0', entryPrice: 0.3 } },
    'RESOLVED · JUN 5, 2026',
    'O1 Final outcome',
    'Resolved O1.',
  ],
  [
    'resolved in equal parts',
    { ...resolved, outcomes: settled(0.5, 0.5) },
    'RESOLVED · JUN 5, 2026',
    '50% O0',
    undefined,
  ],
])('a market, %s', (_name, changes, statusLabel, hero, messageBody) => {
  const card = createMarketSignalShareCard({ ...market, ...changes });
  expect(card.marketSignal?.statusLabel).toBe(statusLabel);
  expect(`${card.hero.value} ${card.hero.label}`).toBe(hero);
  expect(card.messageBody).toBe(messageBody);
});

test('a market shows its likeliest outcomes', () => {
  // Reduces a card to its presentation, the number of usable outcomes and the labels in the order
  // shown.
  const show = (outcomes: MarketSignalShareInput['outcomes'], isMultiOutcome = false) => {
    const { marketSignal: signal } = createMarketSignalShareCard({ ...market, outcomes, isMultiOutcome });
    return [signal?.presentation, signal?.totalOutcomes, signal?.outcomes.map(({ label }) => label).join()];
  };
  // At most four of the six are listed, though the total still says 6. O0, O2 and O5 tie at 0.1,
  // and the earliest takes the last place. A probability above 1 still ranks first.
  expect(show(settled(0.1, 0.3, 0.1, 1.2, 0.2, 0.1))).toEqual(['multi', 6, 'O3,O1,O4,O0']);
  expect(show(settled(0.1, 0.3, 0.2))).toEqual(['multi', 3, 'O1,O2,O0']);
  // The outcome with NaN is not counted, which leaves two and makes the market binary.
  expect(show(settled(0.5, 0.5, Number.NaN))).toEqual(['binary', 2, 'O0,O1']);
  // The flag makes a market multiple even with a single outcome.
  expect(show(settled(0.5), true)).toEqual(['multi', 1, 'O0']);
  // The token comes from the likeliest outcome, Yes at 0.64, and not from the first in the list.
  expect(createMarketSignalShareCard(market)).toMatchObject({
    subtitle: 'WEATHER · $1.20M TRADED',
    route: { type: 'prediction', slug: 'rain' },
    backgroundImage: 'predictionProfit',
    marketSignal: { leadTokenId: 'yes' },
  });
});
