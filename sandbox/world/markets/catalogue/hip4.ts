/*
 * Builds a fixed list of Hyperliquid events around a given day, some still open and some already
 * ended. The helpers inside planHip4Events, for prices, choices and yes-or-no questions, fill in
 * texts, times and odds relative to that day. Each plan then passes through create, which makes
 * the event and renames its markets after outcome numbers. Those numbers are given by hand in the
 * final list, so the ranges of two events must not overlap.
 */
import { ASSETS, assetPrice, GOODS } from '../../tokens/assets.ts';
import { dateText } from './plans.ts';
import { createEvent, DAY, type EventPlan, HOUR, type WorldEvent } from './worldModel.ts';

/**
 * Outcome markets on Hyperliquid. Everything about them is named after an outcome number: side i of outcome n
 * is the coin "#" followed by n and i. A question holds several outcomes of which one comes true.
 */
type Hip4Plan = Omit<EventPlan, 'id' | 'platform'>;

/** Nobody could say who was right: each side was paid half. */
export const SPLIT_OUTCOME = 92;

/**
 * Replaces the ids that the markets come with, since here they follow from the outcome number.
 * Question 26 starts at 251, so its market with index 2 becomes outcome 253, with the coins #2530
 * and #2531. Id, platform and variant stand after the spread plan, so a plan cannot override them.
 */
function create(id: string, firstOutcome: number, plan: Hip4Plan): WorldEvent {
  const event = createEvent({ ...plan, id, slug: id, platform: 'hyperliquid', variant: 'custom' });
  for (const market of event.markets) {
    const outcome = firstOutcome + market.index;
    market.id = `hip4-${outcome}`;
    market.outcomeId = outcome;
    market.slug = `${id}-${outcome}`;
    market.conditionId = `hip4:${outcome}`;
    market.tokenIds = [`#${outcome}0`, `#${outcome}1`];
  }
  return event;
}

/**
 * A lone outcome lends its number to the event as well, so outcome 101 is the event "outcome-101".
 */
const standalone = (outcome: number, plan: Hip4Plan) => create(`outcome-${outcome}`, outcome, plan);
/**
 * Questions are counted apart from outcomes: the event takes the question's number, its markets
 * count up from firstOutcome.
 */
const question = (number: number, firstOutcome: number, plan: Hip4Plan) =>
  create(`question-${number}`, firstOutcome, plan);

/** One answer of this question is ruled out already; the others trade on. */
export const RULED_OUT_OUTCOME = 253;

/**
 * One table for names and decimals of both kinds; frame still looks in ASSETS alone to tell which
 * have a coin picture.
 */
const PRICED = { ...ASSETS, ...GOODS };
type Asset = keyof typeof PRICED;

/**
 * Thousands separators are for titles; descriptions keep the bare number.
 */
const figure = (value: number) => value.toLocaleString('en-US');

/** "20250315-1400", as the exchange writes a time. */
export const expiryText = (at: number) =>
  new Date(at).toISOString().slice(0, 16).replace(/[-:]/g, '').replace('T', '-');

/** Questions about where the price of an asset goes. */
function planPrices(today: number) {
  // The end lies six hours into its day, so days = -1 gives an event that ended 18 hours before
  // today began.
  const frame = (asset: Asset, days: number, volume24h: number) => ({
    tags: ['Hyperliquid'],
    startsAt: today - 3 * DAY,
    endsAt: today + days * DAY + 6 * HOUR,
    volume24h,
    nerves: 1.5,
    art: asset in ASSETS ? `coin:${asset}` : 'finance',
  });
  /** A round price, so many parts away from today's. */
  const near = (asset: Asset, away: number) =>
    Number((assetPrice(asset, today) * (1 + away)).toPrecision(PRICED[asset].decimals > 3 ? 2 : 3));

  return {
    above(outcome: number, asset: Asset, away: number, days: number, period?: string): WorldEvent {
      const shared = frame(asset, days, 61_000 + outcome * 90);
      // Rounded to three significant digits, or two for assets with more than three decimals. A
      // price of 64,230 with 0.01 away is 64,872.3 and becomes 64,900; a very small distance can
      // therefore round back to today's price.
      const threshold = near(asset, away);
      const title = `${PRICED[asset].name} above ${figure(threshold)} on ${dateText(shared.endsAt)}`;
      return standalone(outcome, {
        ...shared,
        title,
        description: `Pays 1 if the mark price of ${asset} is above ${threshold} at the deadline, else 0.`,
        odds: { kind: 'price', asset, rungs: [threshold] },
        period,
        markets: [{ question: title }],
      });
    },

    touch(outcome: number, asset: Asset, away: number, days: number): WorldEvent {
      const shared = frame(asset, days, 52_000);
      const target = near(asset, away);
      const title = `${PRICED[asset].name} touches ${figure(target)} by ${dateText(shared.endsAt)}`;
      return standalone(outcome, {
        ...shared,
        title,
        description: `Pays 1 if the 60-second average of the mark price of ${asset} reaches ${target} by the deadline, else 0.`,
        odds: { kind: 'touch', asset, target },
        markets: [{ question: title }],
      });
    },

    // The same reach is taken below and above today's price. The payout can be a fraction, so the
    // sides are called Long and Short instead of yes and no.
    between(outcome: number, asset: Asset, reach: number, days: number): WorldEvent {
      const shared = frame(asset, days, 31_000);
      const [low, high] = [near(asset, -reach), near(asset, reach)];
      const title = `Where ${PRICED[asset].name} ends between ${figure(low)} and ${figure(high)} on ${dateText(shared.endsAt)}`;
      return standalone(outcome, {
        ...shared,
        title,
        description: `Pays 0 at ${low} or below, 1 at ${high} or above, and in between by the mark price of ${asset} at the deadline.`,
        odds: { kind: 'between', asset, low, high },
        markets: [{ question: title, outcomes: ['Long', 'Short'] }],
      });
    },

    // Two edges make three answers, numbered from firstOutcome upwards: below, between, above.
    // With 241 as the first, "Above" is 243. The description is a row of key and value pairs,
    // where the edges are joined by a comma, as in 98500,101500. The period stays 1d whatever days
    // says, so a call should pass one day.
    ranges(number: number, firstOutcome: number, asset: Asset, reach: number, days: number): WorldEvent {
      const shared = frame(asset, days, 58_000);
      const edges = [near(asset, -reach), near(asset, reach)] as const;
      const [low, high] = edges;
      const title = `${asset} price range on ${dateText(shared.endsAt)}`;
      const names = [`Below ${low}`, `${low} to ${high}`, `Above ${high}`];
      return question(number, firstOutcome, {
        ...shared,
        title,
        description: `class:priceBucket|underlying:${asset}|expiry:${expiryText(shared.endsAt)}|priceThresholds:${edges}|period:1d`,
        odds: { kind: 'ranges', asset, edges },
        period: '1d',
        markets: names.map((name) => ({ question: `${title}: ${name}`, groupItemTitle: name })),
      });
    },
  };
}

export function planHip4Events(today: number): WorldEvent[] {
  const price = planPrices(today);
  // Chances and markets are read from the same record, so the nth chance belongs to the nth name.
  // The order of the choices also sets their outcome numbers.
  const choose = (
    number: number,
    firstOutcome: number,
    title: string,
    days: number,
    volume24h: number,
    choices: Record<string, number>,
  ) =>
    question(number, firstOutcome, {
      title,
      description: 'Exactly one outcome pays 1; all others pay 0.',
      tags: ['Hyperliquid'],
      startsAt: today - 20 * DAY,
      endsAt: today + days * DAY + 12 * HOUR,
      volume24h,
      odds: { kind: 'exclusive', chances: Object.values(choices) },
      art: 'world',
      markets: Object.keys(choices).map((name) => ({ question: `${title}: ${name}`, groupItemTitle: name })),
    });
  // For a question that has ended, the start moves back along with the end. With days = -45 it
  // runs from 65 days ago to 44.5 days ago; a fixed start 20 days ago would fall after the end.
  const ask = (
    outcome: number,
    title: string,
    days: number,
    volume24h: number,
    chance: number,
    art: string,
  ) =>
    standalone(outcome, {
      title,
      description: 'Pays 1 if the answer is yes, else 0.',
      tags: ['Hyperliquid'],
      startsAt: today + Math.min(days, 0) * DAY - 20 * DAY,
      endsAt: today + days * DAY + 12 * HOUR,
      volume24h,
      odds: { kind: 'single', chance },
      art,
      markets: [{ question: title }],
    });
  // Negative days mark what is over. RULED_OUT_OUTCOME points at Badgers by position, third from
  // 251, so reordering those choices or changing their first number means changing the constant
  // too.
  return [
    price.above(101, 'BTC', 0.01, 1, '1d'),
    price.above(102, 'BTC', -0.04, 7, '1w'),
    price.above(103, 'ETH', 0.03, 3),
    price.above(104, 'SOL', 0.05, 7, '1w'),
    price.above(105, 'HYPE', 0.08, 14),
    price.above(106, 'xyz:GOLD', 0.005, 2, '1d'),
    price.above(107, 'xyz:SILVER', 0.02, 9),
    price.touch(108, 'BTC', 0.12, 20),
    price.between(109, 'ETH', 0.08, 5),
    price.ranges(25, 241, 'BTC', 0.015, 1),
    price.above(90, 'BTC', 0.002, -1),
    choose(21, 201, 'Which network gains the most users this month?', 16, 148_000, {
      Solana: 0.41,
      Base: 0.33,
      Hyperliquid: 0.18,
      'Another one': 0.08,
    }),
    choose(22, 211, 'Winner of the chess masters', 9, 73_000, {
      'A. Lindgren': 0.37,
      'R. Okafor': 0.31,
      'M. Tanaka': 0.2,
      'P. Duarte': 0.12,
    }),
    choose(20, 191, 'Which proposal passes the validator vote?', -2, 12_000, {
      'Fee cut': 0.6,
      'No change': 0.4,
    }),
    // Polymarket asks these two as well: see venueMatches.ts.
    choose(23, 221, 'Central bank decision at the next meeting', 18, 69_000, {
      'No change': 0.6,
      '25 bps cut': 0.34,
      'Another decision': 0.06,
    }),
    choose(24, 231, 'World Cup winner', 254, 66_000, {
      Spain: 0.2,
      France: 0.17,
      England: 0.13,
      'Another nation': 0.5,
    }),
    choose(26, 251, 'Which team reaches the final?', 11, 41_000, {
      Larks: 0.5,
      Otters: 0.3,
      Badgers: 0.001,
      Herons: 0.2,
    }),
    ask(301, 'A spot HYPE fund is approved this quarter', 70, 96_000, 0.47, 'finance'),
    ask(302, 'New all-time high for Ethereum this month', 15, 112_000, 0.24, 'coin:ETH'),
    ask(303, 'The next Moon landing succeeds', 60, 19_000, 0.52, 'space'),
    // Decided: yes, no, half each, and no again. The last one is so old that it has left the backend's catalogue.
    ask(91, 'The spring upgrade ships on time', -6, 4_000, 0.999, 'tech'),
    ask(94, 'The winter ferry runs until April', -4, 5_000, 0.001, 'world'),
    ask(SPLIT_OUTCOME, 'The harbour race is sailed in September', -9, 3_000, 0.5, 'sports'),
    ask(93, 'A second exchange lists outcome markets', -45, 2_000, 0.001, 'finance'),
  ];
}
