/*
 * Turns a day into the sports events that begin on it. The day becomes a round number, and plain
 * arithmetic on it decides who plays whom, so the same day gives the same fixtures at every call.
 * planGames makes one event with the main markets from each fixture, and planSideBets builds
 * further events over the same fixtures for leagues that are not small. Both end in gameEvent,
 * which derives ids, slugs and volumes from the fixture and parts each market's text from the rule
 * that answers it.
 */
import { chanceAt, hashText } from '../../noise.ts';
import { basketballBets, mainLines } from './basketballBets.ts';
import {
  ask,
  type Fixture,
  type GameMarket,
  nameOf,
  type Side,
  sidesOf,
  spread,
  titleOf,
  total,
  winner,
} from './gameMarkets.ts';
import type { League, Team } from './leagueModel.ts';
import { LEAGUES } from './leagues.ts';
import { dateText } from './plans.ts';
import { esportsBets, tennisBets } from './seriesBets.ts';
import { exactScores, halftimeResults, soccerBets } from './soccerBets.ts';
import { createEvent, DAY, HOUR, MINUTE, slugify, type WorldEvent } from './worldModel.ts';

/** Who meets whom: in each round everybody plays once, and pairs repeat only after all others had their turn. */
function pairing(teams: readonly Team[], round: number, place: number): [Team, Team] | undefined {
  // The last team stands still while the others move round a circle. With 12 teams in round 3,
  // place 0 pairs team 11 with team 3, place 1 pairs 4 with 2, and place 2 pairs 5 with 1.
  const circle = teams.length - 1;
  const first = place === 0 ? circle : (round + place) % circle;
  // Adding the circle twice keeps the index from going below zero: round 0, place 1 of 12 teams
  // gives 21 % 11 = 10.
  const second = place === 0 ? round % circle : (round - place + circle * 2) % circle;
  const [one, other] = [teams[first], teams[second]];
  if (!one || !other) return undefined;
  return round % 2 === 0 ? [one, other] : [other, one];
}

/**
 * The rematch hour comes after the regular ones, so it has its own place in the game id but takes
 * its pair from place 0. For the league at index 3 with four regular hours, round 20000 gives
 * 4200000 for the first game and 4200004 for the rematch.
 */
function largeFixtures(league: League, leagueIndex: number, round: number): Fixture[] {
  const { hours, rematchHour, teams } = league;
  return [...hours, ...(rematchHour ? [rematchHour] : [])].flatMap((hour, place) => {
    const isRematch = hour === rematchHour;
    const pair = pairing(teams, round % (teams.length - 1), isRematch ? 0 : place);
    if (!pair) return [];
    const [home, away] = pair;
    const gameId = `${leagueIndex + 1}${round}${place}`;
    return [{ league, home, away, startsAt: round * DAY + hour * HOUR, gameId, isRematch }];
  });
}

/** Not all small leagues have their game on the same day. */
function smallFixture(league: League, leagueIndex: number, round: number): Fixture[] {
  // The index shifts the turn, so leagues next to each other play on different days. League 6
  // plays in round 20001, because 20007 divides by 3, and 6669 then serves as its round for the
  // pairing.
  const turn = round + leagueIndex;
  const pair = turn % 3 === 0 && pairing(league.teams, turn / 3, 0);
  if (!pair) return [];
  const [home, away] = pair;
  const startsAt = round * DAY + (league.hours[0] ?? 12) * HOUR;
  const gameId = `9${String(leagueIndex).padStart(2, '0')}${round}`;
  return [{ league, home, away, startsAt, gameId, isRematch: false }];
}

function fixturesOf(day: number): Fixture[] {
  const round = Math.round(day / DAY);
  return LEAGUES.flatMap((league, index) =>
    (league.isSmall ? smallFixture : largeFixtures)(league, index, round),
  );
}

/** Every game that begins on this day, with who wins and the main lines. */
export const planGames = (day: number): WorldEvent[] =>
  fixturesOf(day).map((fixture) => gameEvent(fixture, mainMarkets(fixture)));

/** What else there is to bet on in the games of this day, in events of their own. */
export const planSideBets = (day: number): WorldEvent[] =>
  fixturesOf(day).flatMap((fixture) => {
    if (fixture.league.isSmall) return [];
    const more = (markets: GameMarket[]) =>
      gameEvent(fixture, markets, { mark: '9', name: 'More Markets', trading: 1 / 6 });
    switch (fixture.league.sport) {
      case 'soccer':
        return [
          more(soccerBets(fixture)),
          gameEvent(fixture, exactScores(fixture), {
            mark: '8',
            name: 'Exact Score',
            trading: 1 / 12,
            negRisk: true,
          }),
          gameEvent(fixture, halftimeResults(fixture), {
            mark: '7',
            name: 'Halftime Result',
            trading: 1 / 20,
            negRisk: true,
          }),
        ];
      case 'basketball':
        return [more(basketballBets(fixture))];
      case 'tennis':
        return [more(tennisBets(fixture))];
      default:
        return [more(esportsBets(fixture))];
    }
  });

/**
 * Soccer asks three yes-or-no questions because a draw is a result of its own; other sports get
 * one market between two names. A spread and a total follow only where the score counts points.
 */
function mainMarkets(fixture: Fixture): GameMarket[] {
  const { league, startsAt } = fixture;
  const title = titleOf(fixture);
  if (league.sport === 'soccer') {
    const [first, second] = sidesOf(fixture);
    // Compares by side and not by place in the list, so the answer holds when the feed puts the
    // away side first.
    const win = (side: Side) => {
      const name = nameOf(fixture, side);
      return ask('moneyline', name, `Will ${name} win on ${dateText(startsAt)}?`, (home, away) =>
        side === 'home' ? home > away : away > home,
      );
    };
    const draw = `Will ${title} end in a draw?`;
    return [
      win(first),
      ask('moneyline', `Draw (${title})`, draw, (home, away) => home === away),
      win(second),
    ];
  }
  const result = winner(fixture, { marketType: 'moneyline' });
  if (league.sport === 'esports') {
    const scope = { kind: 'series', number: null } as const;
    return [{ ...result, esports: { scope, family: 'winner', line: null, unit: 'series' } }];
  }
  if (league.scoring !== 'points') return [result];
  const lines = mainLines(fixture);
  return [
    result,
    spread(fixture, 'home', lines.spread, { marketType: 'spreads' }),
    total(fixture, lines.total, { marketType: 'totals' }),
  ];
}

interface SideEvent {
  /** Tells its id from the game's first event. */
  mark: string;
  name: string;
  /** Its part of what the first event trades. */
  trading: number;
  negRisk?: boolean;
}

/** Whether an event holds only further bets on a game, not who wins. */
export const isSideEvent = ({ id, odds }: WorldEvent): boolean =>
  odds.kind === 'game' && id !== `8${odds.game.gameId}`;

/**
 * Without a side event the id is 8 plus the game id, the form isSideEvent compares with; a side
 * event appends its mark.
 */
function gameEvent(fixture: Fixture, markets: GameMarket[], side?: SideEvent): WorldEvent {
  const { league, home, away, startsAt, gameId, isRematch } = fixture;
  // Seeded by the game id alone, so all events of a game share one base volume. Luck 0.5 and
  // strength 1 give 18,000 + 112,500 = 130,500, a twentieth of that in a small league, and 21,750
  // for a side event that trades 1/6.
  const luck = chanceAt(hashText(`crowd/${gameId}`), 0);
  const points = (team: Team) => league.usualPoints * team.strength;
  const date = new Date(startsAt).toISOString().slice(0, 10);
  // A rematch has the same teams and date, so only its suffix keeps the two slugs apart.
  const slug = `${league.id}-${slugify(away.abbreviation)}-${slugify(home.abbreviation)}-${date}${isRematch ? '-rematch' : ''}`;
  const title = titleOf(fixture);
  const volume24h = Math.round((18_000 + 900_000 * luck ** 3 * home.strength) / (league.isSmall ? 20 : 1));
  return createEvent({
    id: `8${gameId}${side?.mark ?? ''}`,
    slug: side ? `${slug}-${slugify(side.name)}` : slug,
    title: side ? `${title} - ${side.name}` : title,
    description: `${league.name}: ${home.name} against ${away.name} on ${dateText(startsAt)}. If the game is called off and not played within a week, every market resolves 50-50.`,
    tags: ['sports', league.id, league.sport, 'games'],
    variant: 'sports',
    startsAt,
    endsAt: startsAt + league.minutes * MINUTE,
    volume24h: Math.round(volume24h * (side?.trading ?? 1)),
    art: `league:${league.id}`,
    odds: {
      kind: 'game',
      game: {
        gameId,
        league: league.id,
        home: home.name,
        away: away.name,
        scoring: league.scoring,
        unit: league.parts?.unit,
        canDraw: league.sport === 'soccer',
        expected: [points(home) * 1.03, points(away)],
        lines: markets.map(({ part, isWon }) => ({ part, isWon })),
      },
    },
    negRisk: side ? side.negRisk : league.sport === 'soccer',
    markets: markets.map(({ part, isWon, ...market }) => market),
  });
}
