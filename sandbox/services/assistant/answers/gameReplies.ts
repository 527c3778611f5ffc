/*
 * Answers questions about sports games and about the up-or-down rounds of coins. The two entry
 * points, for games and for rounds, read the text, choose a record and hand it to the matching
 * teller, which builds a card and words the reply from it. Both step aside with undefined when
 * something is attached or nothing fits, so that the caller can try another answer.
 */
import { type Round, roundAt } from '../../../world/markets/roundRecords.ts';
import { ROUND_ASSETS, type RoundLength } from '../../../world/markets/rounds.ts';
import { allGames, isLive, isUpcoming, type WorldGame } from '../../../world/markets/scoreboard.ts';
import { ASSETS } from '../../../world/tokens/assets.ts';
import { gameCard, roundCard } from './marketCards.ts';
import { type Question, type Reply, reply } from './reply.ts';
import { liveSource, resolutionSource } from './sources.ts';
import { includesName } from './subjects.ts';
import { bullets, cents, choices, clockTime, day } from './wording.ts';

/** What is told of games and of up-or-down rounds. */

export function aboutGame(question: Question, game: WorldGame): Reply {
  const { plan, league, startsAt } = game;
  const card = gameCard(question, game);
  const { score } = card;
  // A score is told unless the card still says Scheduled, in which case the starting time takes
  // its place.
  const standing =
    score && card.status !== 'Scheduled'
      ? `${plan.home} ${score.home}, ${plan.away} ${score.away}${card.period ? ` (${card.period})` : ''}.`
      : `It starts on ${day(startsAt)} at ${clockTime(startsAt)}.`;
  // At most three markets are written out, and an outcome without a price is shown as 0 cents.
  const odds = card.markets.slice(0, 3).map(({ title, outcomes }) => {
    const shown = outcomes.map(({ label, price }) => `${label} ${cents(price ?? 0)}`).join(', ');
    return `${title} ${shown}`;
  });
  return reply(
    [
      `**${card.title}** (${league.name})`,
      standing,
      odds.length > 0 ? 'You can trade:' : 'Its markets take no orders now.',
      bullets(odds),
      'Scores and prices are live. A score alone settles no market.',
    ],
    { cards: [card], sources: [liveSource(card)] },
  );
}

/** The games whose sides the question names, or else those that are on. */
export function games(question: Question): Reply | undefined {
  const { sandbox, text, attached } = question;
  // Attached subjects have their own tellers, so a game guessed from the words must not replace
  // them.
  if (attached.length > 0) return undefined;
  const now = sandbox.now();
  const open = allGames(sandbox).filter((game) => isLive(game, now) || isUpcoming(game, now));
  // One side's name is enough to count as named.
  const named = open.filter(({ plan }) => [plan.home, plan.away].some((name) => includesName(text, name)));
  // This handler is tried for any text, so without a named side it needs one of these words before
  // it offers games.
  const isAsked = /\b(games?|match(es)?|live|playing|scores?|sports?)\b/.test(text);
  const ofLeague = open.filter(({ league }) =>
    [league.name, league.sport, league.id].some((name) => includesName(text, name)),
  );
  // Named sides go first, then the games of a named league or sport, then all open ones. Naming a
  // league without a word such as "games" gives nothing.
  const [first, ...others] =
    named.length > 0 ? named : isAsked ? (ofLeague.length > 0 ? ofLeague : open) : [];
  if (!first) return undefined;
  // With a named side the first match is told in full, even if several games match. Otherwise up
  // to three are offered as a choice.
  if (named.length > 0 || others.length === 0) return aboutGame(question, first);
  const offered = [first, ...others].slice(0, 3);
  const cards = offered.map((game) => gameCard(question, game));
  // Just the first game is checked, and the wording "or come next" covers a mixed list.
  const lead = isLive(first, now) ? 'These are on, or come next:' : 'These come next:';
  return reply([lead, choices(cards.map(({ title }) => title))], { cards, sources: cards.map(liveSource) });
}

export function aboutRound(question: Question, round: Round): Reply {
  const { market, asset, length, event } = round;
  const card = roundCard(question, round);
  // The loose comparison catches both null and undefined, while 0 is still shown as a price.
  // 64250.5 becomes $64,250.5.
  const price = (amount: number | null | undefined) =>
    amount == null ? 'unknown' : `$${amount.toLocaleString('en-US', { maximumFractionDigits: 4 })}`;
  return reply(
    [
      `**${ASSETS[asset].name} up or down**, ${length === 'daily' ? 'today' : `${length} round`}`,
      card.outcome
        ? `It ended ${card.outcome.toLowerCase()}, at ${price(card.finalPrice)} against ${price(card.targetPrice)}.`
        : `Up costs ${cents(card.upPrice ?? 0)} and Down ${cents(card.downPrice ?? 0)}. Up wins if the price ends at ${price(card.targetPrice)} or higher at ${clockTime(event.endsAt)}.`,
      !card.outcome && `These are the asks of the live order book at ${clockTime(question.sandbox.now())}.`,
    ],
    { cards: [card], sources: [liveSource(card), resolutionSource(question.sandbox, market)] },
  );
}

/**
 * The first match wins, so the order matters: "4 hour" also matches the pattern for one hour and
 * has to meet the 4h row before it.
 */
const LENGTHS: readonly (readonly [RegExp, RoundLength])[] = [
  [/\b15 ?m/, '15m'],
  [/\b4 ?h/, '4h'],
  [/\b(1 ?h|hour)/, '1h'],
  [/\b(daily|today|day)\b/, 'daily'],
];

/** The round that runs now, of the coin and length that the question names. */
export function rounds(question: Question): Reply | undefined {
  const { sandbox, text, attached } = question;
  if (attached.length > 0) return undefined;
  // The coin may be given by name or by symbol. A plain "up or down" ends up at BTC and the length
  // of 5m.
  const asset =
    ROUND_ASSETS.find((one) => includesName(text, ASSETS[one].name) || includesName(text, one)) ?? 'BTC';
  const length = LENGTHS.find(([words]) => words.test(text))?.[1] ?? '5m';
  const round = roundAt(sandbox, asset, length);
  // Without a round at this time the result is undefined, and the caller goes on.
  return round && aboutRound(question, round);
}
