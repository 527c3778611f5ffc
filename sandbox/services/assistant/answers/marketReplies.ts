/*
 * Answers questions about markets: how one stands, what its rules are, how several compare, and
 * which are worth a look. Where the question has to be interpreted, `aboutOf` finds the subjects
 * and `marketsOf` turns them into markets, from which cards and text are built. Broad answers
 * narrow themselves, as an event or a comparison that comes down to one market ends in
 * `aboutMarket`. Several functions return `undefined` when they have nothing fitting to say, and
 * callers must allow for that.
 */
import type { WorldEvent, WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { listedEvents, matchesTag } from '../../../world/markets/eventLists.ts';
import { dayChangeOf, eventStatus } from '../../../world/markets/unified.ts';
import { isTrading, quoteOf, resolutionOf } from '../../../world/markets/world.ts';
import { comparisonCard, eventCard, leadersOf, marketCard, roundCard } from './marketCards.ts';
import { type Question, type Reply, reply } from './reply.ts';
import { aboutOf } from './search.ts';
import { liveSource, resolutionSource, resolutionUrl } from './sources.ts';
import { includesName, marketsOf, shortName, titleOf } from './subjects.ts';
import { bullets, cents, choices, clockTime, day, dollars, percent } from './wording.ts';

/** What is told of markets: odds, rules, comparisons, and what there is to look at. */

const MOST_COMPARED = 3;

export function aboutMarket(question: Question, market: WorldMarket): Reply {
  const { sandbox } = question;
  const card = marketCard(question, market);
  const [first] = market.outcomes;
  // Checked before any price is read, since a decided market is answered by its result alone. A
  // split is tested before `winner` is used to pick an outcome.
  const resolution = resolutionOf(sandbox, market);
  if (resolution) {
    const result = resolution.isSplit ? 'a split' : market.outcomes[resolution.winner];
    return reply([`**${market.question}** has been decided: ${result}.`, decidedBy(question, market)], {
      cards: [card],
      sources: [liveSource(card), resolutionSource(sandbox, market)],
    });
  }
  // A price is a fraction of a dollar and doubles as the chance: 0.62 is told both as a price in
  // cents and as 62 percent.
  const { price } = quoteOf(sandbox, market);
  const change = dayChangeOf(sandbox, market);
  // Changes under half a cent either way count as no movement: 0.004 has "hardly moved", while
  // -0.03 is told as "less". The sign is carried by the word, so the figure itself is made
  // absolute.
  const moved =
    Math.abs(change) < 0.005
      ? 'It has hardly moved in a day.'
      : `That is ${cents(Math.abs(change))} ${change > 0 ? 'more' : 'less'} than a day ago.`;
  return reply(
    [
      `**${market.question}**`,
      `${first} stands at ${cents(price)}, so traders give it a ${percent(price)} chance. ${moved}`,
      `${dollars(card.volume24h ?? 0)} changed hands in the last 24 hours${
        card.spread == null ? '' : `, and the gap between buying and selling is ${cents(card.spread)}`
      }. ${isTrading(sandbox, market) ? `It closes on ${day(market.event.endsAt)}.` : 'It takes no orders now.'}`,
      `All figures are from the live order book at ${clockTime(sandbox.now())}.`,
    ],
    { cards: [card], sources: [liveSource(card), resolutionSource(sandbox, market)] },
  );
}

export function aboutEvent(question: Question, event: WorldEvent): Reply {
  const { sandbox, text } = question;
  // If the text names exactly one market of the event, that market is answered instead. Two or
  // more names, or none, give the overview of the event.
  const [named, ...others] = event.markets.filter((market) => includesName(text, shortName(market)));
  if (named && others.length === 0) return aboutMarket(question, named);
  const card = eventCard(question, event);
  const leaders = leadersOf(question, event).slice(0, 3);
  // No leaders means that no market of the event is trading, even if the event still has markets.
  if (leaders.length === 0) {
    return reply([`**${event.title}** takes no orders any more.`], {
      cards: [card],
      sources: [liveSource(card)],
    });
  }
  return reply(
    [
      `**${event.title}**`,
      `These lead at the moment:`,
      bullets(leaders.map((market) => `${shortName(market)}: ${percent(quoteOf(sandbox, market).price)}`)),
      `${dollars(event.volume24h)} changed hands in the last 24 hours. The chances are prices of the live order books at ${clockTime(sandbox.now())}.`,
    ],
    { cards: [card], sources: [liveSource(card)] },
  );
}

/**
 * Needs an absolute address, as `new URL` throws on anything else.
 */
const decidedBy = ({ sandbox }: Question, market: WorldMarket) => {
  const url = resolutionUrl(sandbox, market);
  return `The result is read at [${new URL(url).hostname}](${url}).`;
};

export function rules(question: Question): Reply | undefined {
  const { sandbox } = question;
  // Each subject contributes its first market, and one without markets drops out. A round keeps
  // its own sort of card, though its rules are read from the market's event.
  const asked = aboutOf(question).flatMap((subject) => {
    const [pick] = marketsOf(sandbox, subject);
    if (!pick) return [];
    const { market } = pick;
    const card = subject.kind === 'round' ? roundCard(question, subject.round) : marketCard(question, market);
    return [{ market, card }];
  });
  // Keyed by event, so the same rules are not printed twice. A later entry replaces the earlier
  // one but keeps its place: markets A and B of one event, then C of another, leave B and C.
  const events = [...new Map(asked.map((one) => [one.market.event, one])).values()].slice(0, MOST_COMPARED);
  if (events.length === 0) return undefined;
  return reply(
    events.flatMap(({ market }) => [
      `**${market.event.title}**`,
      market.event.description,
      `It closes on ${day(market.event.endsAt)}, ${clockTime(market.event.endsAt)}. ${decidedBy(question, market)}`,
    ]),
    {
      cards: events.map(({ card }) => card),
      sources: events.map(({ market }) => resolutionSource(sandbox, market)),
    },
  );
}

/**
 * Busiest first. `filter` makes a new array, so the sort does not disturb the list it came from.
 */
const activeEvents = ({ sandbox }: Question): WorldEvent[] =>
  listedEvents(sandbox, ['polymarket'])
    .filter((event) => eventStatus(sandbox, event) === 'active')
    .sort((one, other) => other.volume24h - one.volume24h);

/** Open markets near this one: of the same event, or else the busiest under the same tags. */
function alternativesTo(question: Question, market: WorldMarket): WorldMarket[] {
  const siblings = leadersOf(question, market.event).filter((other) => other !== market);
  if (siblings.length > 0) return siblings;
  const likeness = (event: WorldEvent) => market.event.tags.filter((tag) => matchesTag(event, tag)).length;
  // The sort is stable, so events that share equally many tags stay in order of volume. Each event
  // gives its likeliest open market, or none if nothing in it is trading.
  return activeEvents(question)
    .filter((event) => event !== market.event && likeness(event) > 0)
    .sort((one, other) => likeness(other) - likeness(one))
    .flatMap((event) => leadersOf(question, event).slice(0, 1));
}

export function compare(question: Question): Reply | undefined {
  const { sandbox } = question;
  const subjects = aboutOf(question);
  // With several subjects, each is represented by its first market. A single subject is opened up
  // instead, an event into its open markets with the likeliest first.
  const asked =
    subjects.length > 1
      ? subjects.flatMap((subject) => marketsOf(sandbox, subject).slice(0, 1))
      : subjects.flatMap((subject) =>
          subject.kind === 'event'
            ? leadersOf(question, subject.event).map((market) => ({ market }))
            : marketsOf(sandbox, subject),
        );
  const [first] = asked;
  if (!first) return undefined;
  // The set drops repeated markets, and alternatives are sought only when a single market was
  // asked about. One market with five open siblings gives itself and the first two of them.
  const markets = [
    ...new Set([
      ...asked.map(({ market }) => market),
      ...(asked.length === 1 ? alternativesTo(question, first.market) : []),
    ]),
  ].slice(0, MOST_COMPARED);
  // Reached with one market when no alternative exists, or when several subjects led to the same
  // market.
  if (markets.length < 2) return aboutMarket(question, first.market);
  const cards = markets.map((market) => marketCard(question, market));
  // Built from the very cards sent with it, because it refers to them by id; leaving those out of
  // the answer would break the reference.
  const table = comparisonCard(question, cards);
  const lines = markets.map((market) => {
    const { price } = quoteOf(sandbox, market);
    return `**${market.question}** ${market.outcomes[0]} ${cents(price)}, closes ${day(market.event.endsAt)}`;
  });
  // Within one event the shared description is enough. The sources are likewise keyed by event, so
  // three markets of one event bring one resolution source besides the live one.
  const isOneEvent = markets.every(({ event }) => event === first.market.event);
  return reply(
    [
      'Side by side, by the live order books:',
      bullets(lines),
      isOneEvent
        ? first.market.event.description
        : 'Each has rules of its own, so read them before you switch.',
    ],
    {
      cards: [...cards, table],
      sources: [
        liveSource(table),
        ...new Map(
          markets.map((market) => [market.event, resolutionSource(sandbox, market)] as const),
        ).values(),
      ],
    },
  );
}

/** Offers three events to go on with. */
function offer(question: Question, lead: string, events: readonly WorldEvent[]): Reply | undefined {
  // One event is no choice, so the caller gets `undefined` instead of a list of one.
  if (events.length < 2) return undefined;
  const cards = events.map((event) => {
    const [market] = event.markets;
    return market && event.markets.length === 1 ? marketCard(question, market) : eventCard(question, event);
  });
  return reply([lead, choices(events.map(({ title }) => title))], { cards, sources: cards.map(liveSource) });
}

export function popular(question: Question): Reply | undefined {
  if (question.attached.length > 0) return undefined;
  const all = activeEvents(question).filter(({ odds }) => odds.kind !== 'game' && odds.kind !== 'round');
  // Tags are looked for anywhere in the text, even inside a longer word. They narrow the list only
  // if at least two events match, because `offer` refuses fewer.
  const tagged = all.filter(({ tags }) => tags.some((tag) => question.text.includes(tag)));
  const events = (tagged.length > 1 ? tagged : all).slice(0, 3);
  return offer(question, 'These had the most trading in the last 24 hours:', events);
}

export function endingSoon(question: Question): Reply | undefined {
  if (question.attached.length > 0) return undefined;
  // Replaces the order by volume with the nearest closing time; events that close together stay
  // busiest first.
  const events = activeEvents(question)
    .filter(({ odds }) => odds.kind !== 'game' && odds.kind !== 'round')
    .sort((one, other) => one.endsAt - other.endsAt)
    .slice(0, 3);
  return offer(question, 'These close next:', events);
}

/** Several things fit the question. */
export function whichOne(question: Question): Reply | undefined {
  const subjects = aboutOf(question);
  const events = subjects.flatMap((subject) => marketsOf(question.sandbox, subject).slice(0, 1));
  // Counts different titles, so two subjects with the same title are not taken for a choice.
  if (new Set(subjects.map(titleOf)).size < 2) return undefined;
  return offer(question, 'I found more than one:', [...new Set(events.map(({ market }) => market.event))]);
}
