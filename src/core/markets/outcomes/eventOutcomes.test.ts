/*
 * Checks which rows an event shows and which market stands for it. Two kinds of event are told
 * apart by outcome names: if all are Yes or No, the markets are answers to one question and get a
 * row each; other names make them independent, and one market must be chosen. The tests build both
 * kinds from the fixtures and compare labels, chances and ids.
 */
import { aMarket, anEvent } from '../market.fixture';
import { extractEventOutcomes, hasIndependentEventMarkets, selectPrimaryMarket } from './eventOutcomes';

/**
 * A yes/no market for one possible answer. The title is also its id and part of its tokens, so a
 * row shows which market it came from.
 */
const answer = (title: string, price: unknown, fields: Parameters<typeof aMarket>[0] = {}) =>
  aMarket({
    id: title,
    groupItemTitle: title,
    outcomes: [
      ['Yes', price],
      ['No', 0.5],
    ],
    tokenIds: [`${title}/yes`, `${title}/no`],
    ...fields,
  });

test('several answers: one row each, at its own chance, the likeliest first', () => {
  const event = anEvent({
    markets: [
      answer('Ada', 0.2),
      answer('Grace', 0.9),
      answer('Barbara', 0, { bestBid: 0.3, bestAsk: 0.4 }),
      answer('Closed', 0.99, { tradingActive: false }),
      answer('Nobody knows', 0),
      answer('Nobody trades it', 0, { bestBid: 0, bestAsk: 1, lastPrice: 0 }),
      answer('Team B', 0.5),
      answer('outcome 12', 0.5),
      answer('', 0.5),
      answer('No token', 0.5, { tokenIds: ['x'] }),
    ],
  });
  const rows = extractEventOutcomes(event).map(
    ({ label, probability, tokenId, noTokenId, outcomeIndex }) =>
      `${label} ${probability} ${tokenId} ${noTokenId} #${outcomeIndex}`,
  );
  // Barbara's price of 0 gives way to the middle of her book, (0.3 + 0.4) / 2 = 0.35. The rows sum
  // to 1.45, as nothing scales them. Those without a usable price, a real name or a second token
  // drop out.
  expect(rows).toEqual([
    'Grace 0.9 Grace/yes Grace/no #0',
    'Barbara 0.35 Barbara/yes Barbara/no #0',
    'Ada 0.2 Ada/yes Ada/no #0',
  ]);
  const labels = extractEventOutcomes(event, { includeClosed: true }).map(({ label }) => label);
  // With closed markets included, a price of 0 is taken as it stands. Barbara therefore falls
  // behind Ada, and the three zeros keep the order of their markets.
  expect(labels).toEqual(['Closed', 'Grace', 'Ada', 'Barbara', 'Nobody knows', 'Nobody trades it']);
});

test('the primary market is open before busy, whatever the order', () => {
  const markets = [
    aMarket({ id: 'quiet', volume24h: 1 }),
    aMarket({ id: 'closed', volume24h: 100, status: 'resolved' }),
    aMarket({ id: 'busy', volume24h: 50 }),
  ];
  // The resolved market loses despite its volume of 100; among the open ones 50 beats 1.
  expect(selectPrimaryMarket(anEvent({ markets }))?.id).toBe('busy');
  for (const none of [[], null, undefined]) {
    expect(selectPrimaryMarket(anEvent({ markets: none as never }))).toBeUndefined();
  }
});

test("a game's markets ask different questions, so one of them has to stand for the event", () => {
  // One market with names like these is enough to make the event's markets independent.
  const teams = {
    outcomes: [
      ['Lions', 0.6],
      ['Bears', 0.4],
    ] as const,
  };
  const moneyline = { sportsData: { marketType: 'moneyline' } };
  const total = aMarket({ id: 'total', slug: 'total' });
  const pick = (...markets: ReturnType<typeof aMarket>[]) => {
    const event = anEvent({ slug: 'lions-bears', markets });
    expect(hasIndependentEventMarkets(event)).toBe(true);
    return selectPrimaryMarket(event)?.id;
  };
  const winner = aMarket({ id: 'winner', ...teams, ...moneyline });
  expect(pick(total, winner)).toBe('winner');
  // A market that shares the event's slug goes before the moneyline.
  expect(pick(winner, aMarket({ id: 'named', slug: 'lions-bears' }))).toBe('named');
  // Two moneylines and no shared slug leave no choice, so there is no primary market rather than
  // the first.
  expect(pick(winner, aMarket({ id: 'second', ...teams, ...moneyline }))).toBeUndefined();
  // The fixture's slug "e1" matches neither market, so the single moneyline supplies the rows.
  expect(extractEventOutcomes(anEvent({ markets: [total, winner] })).map(({ label }) => label)).toEqual([
    'Lions',
    'Bears',
  ]);
});
