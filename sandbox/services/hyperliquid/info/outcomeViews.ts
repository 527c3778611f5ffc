/*
 * Turns the sandbox's outcome markets into the exchange's descriptions of them. The list of open
 * outcomes and the answer about a single settled one both build their specs through the same
 * helpers, so an outcome reads alike in either. An event's odds kind decides the wording first;
 * for the remaining kinds, its membership in the set of templated events does. Whether a market
 * counts as settled is read from the sandbox at each call, so nothing here has to be refreshed
 * when one is decided.
 */
import type { Sandbox } from '../../../sandbox.ts';
import { ONE, text } from '../../../world/hyperliquid/amounts.ts';
import { outcomeEvents, outcomeVenue } from '../../../world/hyperliquid/markets.ts';
import { settlementOf } from '../../../world/hyperliquid/settlements.ts';
import { expiryText } from '../../../world/markets/catalogue/hip4.ts';
import type { WorldEvent, WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { findMarket, resolutionOf } from '../../../world/markets/world.ts';

/** How the exchange describes outcomes: in plain words, by fields, or by a template and its fields. */

const YES_OR_NO = { standaloneOutcome: { sideNames: ['Yes', 'No'] } };

/**
 * The ids here return as "template:<id>" in the names that outcomeWords and questionWords write,
 * and the keywords as the "key:value" fields of their descriptions, in the same order. Rename
 * either one in both places, or a reader can no longer fill in the template.
 */
export const TEMPLATES = [
  {
    id: 'yesOrNo',
    role: YES_OR_NO,
    name: '{claim}',
    description: 'Pays 1 if the answer is yes, else 0.',
    keywords: [['claim', 'string']],
  },
  {
    id: 'contest',
    role: 'question',
    name: '{title}',
    description: 'Exactly one outcome pays 1; all others pay 0.',
    keywords: [['title', 'string']],
  },
  {
    id: 'contestant',
    role: { questionOutcome: { parent: 'contest' } },
    name: '{name}',
    description: 'Pays 1 if {name} wins, else 0.',
    keywords: [['name', 'shortString']],
  },
  {
    id: 'priceTouch',
    role: YES_OR_NO,
    name: '{perp} touches {target} by {time}',
    description: 'Pays 1 if the {seconds}-second average of {priceDescription} reaches {target} by {time}.',
    keywords: [
      ['perp', 'hlPerp'],
      ['target', 'uDecimal'],
      ['time', 'dateTime'],
      ['seconds', 'uInt'],
      ['priceDescription', 'string'],
    ],
  },
];

/** The events that are listed through a template; filled in, they read as in the backend's catalogue. */
const TEMPLATED = new Set(['outcome-303', 'question-22']);

/**
 * "question-22" gives 22 and "outcome-303" gives undefined. Callers compare with undefined rather
 * than test for truth, so a question numbered 0 would still count.
 */
const questionNumber = ({ id }: WorldEvent): number | undefined =>
  id.startsWith('question-') ? Number(id.slice('question-'.length)) : undefined;

/**
 * The order of the cases matters: price, ranges and touch events get their fixed wording before
 * the set of templated events is consulted.
 */
function outcomeWords({ event, index, groupItemTitle }: WorldMarket) {
  const { odds, title, period } = event;
  const time = expiryText(event.endsAt);
  if (odds.kind === 'price') {
    // The markets of a price event share asset and expiry and differ by rung: the market with
    // index 1 takes rungs[1] as its target price.
    const rule = `underlying:${odds.asset}|expiry:${time}|targetPrice:${odds.rungs[index]}`;
    return {
      name: 'Recurring',
      description: `class:priceBinary|${rule}${period ? `|period:${period}` : ''}`,
    };
  }
  if (odds.kind === 'ranges') return { name: 'Recurring Named Outcome', description: `index:${index}` };
  if (odds.kind === 'touch') {
    const terms = `perp:${odds.asset}|target:${odds.target}|time:${time}|seconds:60`;
    return {
      name: 'template:priceTouch',
      description: `${terms}|priceDescription:the mark price of ${odds.asset}`,
    };
  }
  // Outside the templates a market goes by its own title within the group, or by the event's title
  // when it has none.
  if (!TEMPLATED.has(event.id)) return { name: groupItemTitle ?? title, description: event.description };
  return groupItemTitle
    ? { name: 'template:contestant', description: `name:${groupItemTitle}` }
    : { name: 'template:yesOrNo', description: `claim:${title}` };
}

const questionWords = ({ id, title, description }: WorldEvent) =>
  TEMPLATED.has(id)
    ? { name: 'template:contest', description: `title:${title}` }
    : { name: title, description };

/**
 * In a templated event the side names carry the prefix too, so "Yes" becomes "template:Yes".
 */
const specOf = (market: WorldMarket) => ({
  outcome: market.outcomeId,
  ...outcomeWords(market),
  sideSpecs: market.outcomes.map((name) => ({
    name: TEMPLATED.has(market.event.id) ? `template:${name}` : name,
  })),
  quoteToken: 'USDC',
  venue: outcomeVenue(market.event),
});

/** Settled outcomes leave the list; they can still be asked for one by one. */
export function outcomeMeta(sandbox: Sandbox) {
  const isSettled = (market: WorldMarket) => resolutionOf(sandbox, market) !== undefined;
  // An event stays as long as one of its markets is open, so a question with some settled outcomes
  // is still listed. An event without markets drops out, since every() holds for an empty list.
  const events = outcomeEvents(sandbox).filter(({ markets }) => !markets.every(isSettled));
  // Splits an event's outcomes in two: with markets 23, 24 and 25 of which 24 is settled, false
  // gives [23, 25] and true gives [24].
  const idsOf = ({ markets }: WorldEvent, settled: boolean) =>
    markets.filter((market) => isSettled(market) === settled).map(({ outcomeId }) => outcomeId);
  return {
    outcomes: events.flatMap(({ markets }) => markets.filter((market) => !isSettled(market)).map(specOf)),
    questions: events
      .filter((event) => questionNumber(event) !== undefined)
      .map((event) => ({
        question: questionNumber(event),
        ...questionWords(event),
        // Every question keeps a number for "none of these"; here nobody trades it.
        fallbackOutcome: (event.markets[0]?.outcomeId ?? 1) - 1,
        namedOutcomes: idsOf(event, false),
        settledNamedOutcomes: idsOf(event, true),
      })),
  };
}

/**
 * Answers null both for an unknown outcome and for one that has no settlement yet.
 */
export function settledOutcome(sandbox: Sandbox, outcome: number) {
  const market = findMarket(sandbox, `hip4-${outcome}`);
  const settlement = market && settlementOf(sandbox, market);
  if (!market || !settlement) return null;
  const { toYes } = settlement;
  const { event } = market;
  const number = questionNumber(event);
  // The question is settled only when all its markets are resolved; this word becomes the key that
  // holds the question's number in the answer.
  const state = event.markets.every((other) => resolutionOf(sandbox, other)) ? 'settled' : 'active';
  return {
    spec: specOf(market),
    settleFraction: text(toYes),
    details:
      toYes % ONE === 0n ? `Settled as ${market.outcomes[toYes === ONE ? 0 : 1]}.` : 'The payout is shared.',
    ...(number !== undefined && { question: { question: { [state]: number }, ...questionWords(event) } }),
  };
}
