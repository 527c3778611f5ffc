import { ASSETS, type AssetSymbol, assetPrice } from '../../tokens/assets.ts';
import { dateText } from './plans.ts';
import { createEvent, DAY, type EventPlan, HOUR, type WorldEvent } from './worldModel.ts';

/**
 * Outcome markets on Hyperliquid. Everything about them is named after an outcome number: side i of outcome n
 * is the coin "#" followed by n and i. A question holds several outcomes of which one comes true.
 */
type Hip4Plan = Omit<EventPlan, 'id' | 'platform'>;

/** Nobody could say who was right: each side was paid half. */
export const SPLIT_OUTCOME = 92;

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

const standalone = (outcome: number, plan: Hip4Plan) => create(`outcome-${outcome}`, outcome, plan);
const question = (number: number, firstOutcome: number, plan: Hip4Plan) =>
  create(`question-${number}`, firstOutcome, plan);

function abovePrice(
  outcome: number,
  today: number,
  asset: AssetSymbol,
  away: number,
  days: number,
): WorldEvent {
  const endsAt = today + days * DAY + 6 * HOUR;
  const { name, decimals } = ASSETS[asset];
  const threshold = Number((assetPrice(asset, today) * (1 + away)).toPrecision(decimals > 3 ? 2 : 3));
  const title = `${name} above ${threshold.toLocaleString('en-US')} on ${dateText(endsAt)}`;
  return standalone(outcome, {
    title,
    description: `Pays 1 if the mark price of ${asset} is above ${threshold} at the deadline, else 0.`,
    tags: ['Hyperliquid'],
    startsAt: today - 3 * DAY,
    endsAt,
    volume24h: 61_000 + outcome * 90,
    nerves: 1.5,
    odds: { kind: 'price', asset, rungs: [threshold] },
    art: `coin:${asset}`,
    markets: [{ question: title }],
  });
}

export function planHip4Events(today: number): WorldEvent[] {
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
  return [
    abovePrice(101, today, 'BTC', 0.01, 1),
    abovePrice(102, today, 'BTC', -0.04, 7),
    abovePrice(103, today, 'ETH', 0.03, 3),
    abovePrice(104, today, 'SOL', 0.05, 7),
    abovePrice(105, today, 'HYPE', 0.08, 14),
    abovePrice(90, today, 'BTC', 0.002, -1),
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
    ask(301, 'A spot HYPE fund is approved this quarter', 70, 96_000, 0.47, 'finance'),
    ask(302, 'New all-time high for Ethereum this month', 15, 112_000, 0.24, 'coin:ETH'),
    ask(303, 'The next Moon landing succeeds', 60, 19_000, 0.52, 'space'),
    // Decided: yes, half each, and no. The last one is so old that it has left the backend's catalogue.
    ask(91, 'The spring upgrade ships on time', -6, 4_000, 0.999, 'tech'),
    ask(SPLIT_OUTCOME, 'The harbour race is sailed in September', -9, 3_000, 0.5, 'sports'),
    ask(93, 'A second exchange lists outcome markets', -45, 2_000, 0.001, 'finance'),
  ];
}
