/*
 * Turns what the app points at into one tagged Subject, and a Subject into the markets that an
 * answer can work with. Ids from the app go through subjectOf, which looks them up in the world or
 * among the person's own holdings; subjectOfEvent narrows an event to its round, its game or its
 * single market where it can. From there marketsOf makes Picks, and namedIn keeps those whose
 * names occur in the text. Nothing is kept between calls: the lookups read the sandbox anew.
 */
import type { Json } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import type { WorldEvent, WorldMarket } from '../../../world/markets/catalogue/worldModel.ts';
import { findRound, type Round } from '../../../world/markets/roundRecords.ts';
import { allGames, type WorldGame } from '../../../world/markets/scoreboard.ts';
import { findEvent, findMarket, isTrading } from '../../../world/markets/world.ts';
import type { Person } from '../../../world/people/people.ts';
import type { HeldCombo } from '../../../world/venue/heldCombos.ts';
import type { Order, Position } from '../../../world/venue/venueAccount.ts';
import { ownCombos, ownOrders, ownPositions } from './accounts.ts';

/** A thing that a question is about. */
export type Subject =
  | { kind: 'market'; market: WorldMarket; outcome?: 0 | 1 }
  | { kind: 'event'; event: WorldEvent }
  | { kind: 'game'; game: WorldGame }
  | { kind: 'round'; round: Round }
  | { kind: 'position'; position: Position }
  | { kind: 'combo'; combo: HeldCombo }
  | { kind: 'order'; order: Order }
  | { kind: 'portfolio' };

/** The thing that the app names. Nothing for one that does not exist, or that belongs to somebody else. */
export function subjectOf(sandbox: Sandbox, person: Person, item: Json): Subject | undefined {
  // A missing or null field becomes an empty string and a number its digits, so the finders are
  // handed a string whatever the app sent.
  const name = (field: string) => String(item[field] ?? '');
  switch (item.kind) {
    case 'market': {
      const market = findMarket(sandbox, name('unifiedMarketId')) ?? findMarket(sandbox, name('conditionId'));
      // The token decides the side before the index does: a token found in second place gives
      // outcome 1 even if outcomeIndex says 0. An unknown token gives -1 and a missing market
      // undefined, and both fall back to outcomeIndex.
      const byToken = market?.tokenIds.indexOf(name('outcomeTokenId'));
      const outcome = [0, 1].includes(Number(byToken)) ? byToken : item.outcomeIndex;
      return market && { kind: 'market', market, ...(isSide(outcome) && { outcome }) };
    }
    case 'event': {
      const event = findEvent(sandbox, name('unifiedEventId')) ?? findEvent(sandbox, name('slug'));
      return event && subjectOfEvent(sandbox, event);
    }
    case 'sports_game': {
      // Compared without conversion, so the app's gameId must have the same type as the plan's.
      const game = allGames(sandbox).find(({ plan }) => plan.gameId === item.gameId);
      return game && { kind: 'game', game };
    }
    case 'up_down_round': {
      const round = findRound(sandbox, name('slug'));
      return round && { kind: 'round', round };
    }
    case 'position': {
      // Only the person's own positions are searched. Somebody else's id therefore ends as
      // undefined, just like an id that does not exist.
      const position = ownPositions(sandbox, person).find(
        ({ place }) => positionId(place) === item.positionId,
      );
      return position && { kind: 'position', position };
    }
    case 'combo_position': {
      const combo = ownCombos(sandbox, person).find((one) => one.positionId === item.comboPositionId);
      return combo && { kind: 'combo', combo };
    }
    case 'order': {
      const order = ownOrders(sandbox, person).find(({ id }) => id === item.orderId);
      return order && { kind: 'order', order };
    }
    case 'portfolio':
      return { kind: 'portfolio' };
  }
  return undefined;
}

/**
 * Strict on the type: the string "1" or the number 2 is no side, and the market is then returned
 * without an outcome.
 */
const isSide = (value: unknown): value is 0 | 1 => value === 0 || value === 1;

/**
 * Market and side together make the id, so the two outcomes of one market are two positions. The
 * app's positionId is compared with exactly this form.
 */
export const positionId = ({ market, outcome }: Position['place']): string =>
  `polymarket:${market.conditionId}:${outcome}`;

/** Games and rounds have more to tell than an event, and one with a single question is that market. */
export function subjectOfEvent(sandbox: Sandbox, event: WorldEvent): Subject {
  const { odds, markets, slug } = event;
  const [market] = markets;
  // A round or game whose record is not found falls through to the last line and is treated by its
  // number of markets.
  const round = odds.kind === 'round' ? findRound(sandbox, slug) : undefined;
  if (round) return { kind: 'round', round };
  const game = odds.kind === 'game' && allGames(sandbox).find(({ plan }) => plan.gameId === odds.game.gameId);
  if (game) return { kind: 'game', game };
  return market && markets.length === 1 ? { kind: 'market', market } : { kind: 'event', event };
}

/** An outcome that a question names, or a whole market. */
export interface Pick {
  market: WorldMarket;
  outcome?: 0 | 1;
}

/** The markets of a subject, those that can be traded first. */
export function marketsOf(sandbox: Sandbox, subject: Subject): Pick[] {
  // Sorts a copy, because the list belongs to the event. The sort is stable: closed A, open B,
  // open C becomes B, C, A.
  const open = (markets: readonly WorldMarket[]) =>
    [...markets]
      .sort((one, other) => Number(isTrading(sandbox, other)) - Number(isTrading(sandbox, one)))
      .map((market) => ({ market }));
  switch (subject.kind) {
    case 'market':
      // A market subject already has the shape of a Pick, so an outcome that the app named travels
      // on with it. The place of a position carries its side in the same way.
      return [subject];
    case 'event':
      return open(subject.event.markets);
    case 'game':
      // Only the first event of a game counts, and a game without events has no markets.
      return open(subject.game.events[0]?.markets ?? []);
    case 'round':
      return [subject.round];
    case 'position':
      return [subject.position.place];
    default:
      return [];
  }
}

/** What the person calls the market, apart from its full question. */
export const shortName = ({ groupItemTitle, question }: WorldMarket): string => groupItemTitle ?? question;

/** As whole words, whatever stands between them. */
export const includesName = (text: string, name: string) =>
  ` ${text.replace(/[^\p{L}\p{N}.%$]+/gu, ' ')} `.includes(
    ` ${name
      .toLowerCase()
      .replace(/[^\p{L}\p{N}.%$]+/gu, ' ')
      .trim()} `,
  );

/** Those that the question names; all of them when it names none. */
export function namedIn<Thing>(
  text: string,
  things: readonly Thing[],
  nameOf: (thing: Thing) => string,
): Thing[] {
  // Names are put into lower case for the comparison but the text is not, so callers must pass
  // text that is in lower case already.
  const named = things.filter((thing) => includesName(text, nameOf(thing)));
  return named.length > 0 ? named : [...things];
}

/**
 * Combos, orders and the portfolio have no title and give an empty string.
 */
export const titleOf = (subject: Subject): string => {
  if (subject.kind === 'market') return subject.market.question;
  if (subject.kind === 'event') return subject.event.title;
  if (subject.kind === 'game') return subject.game.events[0]?.title ?? '';
  if (subject.kind === 'round') return subject.round.event.title;
  return subject.kind === 'position' ? subject.position.place.market.question : '';
};
