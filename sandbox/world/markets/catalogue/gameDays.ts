import { chanceAt, hashText } from '../../noise.ts';
import { LEAGUES, type League, type Team } from './leagues.ts';
import { dateText } from './plans.ts';
import {
  createEvent,
  DAY,
  type GameLine,
  HOUR,
  type MarketPlan,
  MINUTE,
  slugify,
  type WorldEvent,
} from './worldModel.ts';

/** Who meets whom: in each round everybody plays once, and pairs repeat only after all others had their turn. */
function pairing(teams: readonly Team[], round: number, place: number): [Team, Team] | undefined {
  const circle = teams.length - 1;
  const first = place === 0 ? circle : (round + place) % circle;
  const second = place === 0 ? round % circle : (round - place + circle * 2) % circle;
  const [one, other] = [teams[first], teams[second]];
  if (!one || !other) return undefined;
  return round % 2 === 0 ? [one, other] : [other, one];
}

/** Half points, so that no line ends in a draw. */
const half = (value: number) => Math.floor(value) + 0.5;

interface Fixture {
  league: League;
  home: Team;
  away: Team;
  startsAt: number;
  gameId: string;
  isRematch: boolean;
}

/** Every game that begins on this day, as events. Soccer has its side bets in an event of their own. */
export function planGames(day: number): WorldEvent[] {
  const round = Math.round(day / DAY);
  return LEAGUES.flatMap((league, leagueIndex) =>
    [...league.hours, ...(league.rematchHour ? [league.rematchHour] : [])].flatMap((hour, place) => {
      const isRematch = hour === league.rematchHour;
      const teams = pairing(league.teams, round % (league.teams.length - 1), isRematch ? 0 : place);
      if (!teams) return [];
      const [home, away] = teams;
      const gameId = `${leagueIndex + 1}${round}${place}`;
      const fixture = { league, home, away, startsAt: day + hour * HOUR, gameId, isRematch };
      return league.sport === 'soccer' ? soccerEvents(fixture) : [pairEvent(fixture)];
    }),
  );
}

function frame({ league, home, away, startsAt, gameId, isRematch }: Fixture, lines: GameLine[]) {
  const luck = chanceAt(hashText(`crowd/${gameId}`), 0);
  const points = (team: Team) => league.usualPoints * team.strength;
  const date = new Date(startsAt).toISOString().slice(0, 10);
  return {
    id: `8${gameId}`,
    slug: `${league.id}-${slugify(away.abbreviation)}-${slugify(home.abbreviation)}-${date}${isRematch ? '-rematch' : ''}`,
    title: `${home.name} vs. ${away.name}`,
    description: `${league.name}: ${home.name} against ${away.name} on ${dateText(startsAt)}. If the game is called off and not played within a week, every market resolves 50-50.`,
    tags: ['sports', league.id, league.sport, 'games'],
    variant: 'sports' as const,
    startsAt,
    endsAt: startsAt + league.minutes * MINUTE,
    volume24h: Math.round(18_000 + 900_000 * luck ** 3 * home.strength),
    art: `league:${league.id}`,
    odds: {
      kind: 'game' as const,
      game: {
        gameId,
        league: league.id,
        home: home.name,
        away: away.name,
        scoring: league.scoring,
        expected: [points(home) * 1.03, points(away)] as const,
        lines,
      },
    },
  };
}

function pairEvent(fixture: Fixture): WorldEvent {
  const { league, home, away } = fixture;
  const names = [home.name, away.name] as const;
  const lines: GameLine[] = [{ type: 'winner' }];
  const sides: MarketPlan[] = [];
  if (league.scoring === 'points') {
    const spread = -half(Math.abs((home.strength * 1.03 - away.strength) * league.usualPoints));
    const total = half((home.strength * 1.03 + away.strength) * league.usualPoints);
    lines.push({ type: 'spread', line: spread }, { type: 'total', line: total });
    sides.push(
      {
        question: `Spread: ${home.name} (${spread})`,
        groupItemTitle: `Spread ${spread}`,
        outcomes: names,
        sports: { marketType: 'spreads', line: spread },
      },
      {
        question: `${home.name} vs. ${away.name}: O/U ${total}`,
        groupItemTitle: `O/U ${total}`,
        outcomes: ['Over', 'Under'],
        sports: { marketType: 'totals', line: total },
      },
    );
  }
  const plan = frame(fixture, lines);
  const winner = {
    slug: plan.slug,
    question: plan.title,
    groupItemTitle: 'Winner',
    outcomes: names,
    sports: { marketType: 'moneyline', line: null },
  };
  return createEvent({ ...plan, markets: [winner, ...sides] });
}

function soccerEvents(fixture: Fixture): WorldEvent[] {
  const { home, away } = fixture;
  const plan = frame(fixture, [{ type: 'home' }, { type: 'draw' }, { type: 'away' }]);
  const side = (groupItemTitle: string, question: string) => ({
    groupItemTitle,
    question,
    sports: { marketType: 'moneyline', line: null },
  });
  const main = createEvent({
    ...plan,
    negRisk: true,
    markets: [
      side(home.name, `Will ${home.name} win on ${dateText(fixture.startsAt)}?`),
      side(`Draw (${plan.title})`, `Will ${plan.title} end in a draw?`),
      side(away.name, `Will ${away.name} win on ${dateText(fixture.startsAt)}?`),
    ],
  });
  const more = frame(fixture, [
    { type: 'total', line: 2.5 },
    { type: 'spread', line: -1.5 },
  ]);
  return [
    main,
    createEvent({
      ...more,
      id: `${more.id}9`,
      slug: `${more.slug}-more-markets`,
      title: `${more.title} - More Markets`,
      volume24h: Math.round(more.volume24h / 6),
      markets: [
        {
          question: `${more.title}: O/U 2.5`,
          groupItemTitle: 'O/U 2.5',
          outcomes: ['Over', 'Under'],
          sports: { marketType: 'totals', line: 2.5 },
        },
        {
          question: `Spread: ${home.name} (-1.5)`,
          groupItemTitle: `${home.name} -1.5`,
          outcomes: [home.name, away.name],
          sports: { marketType: 'spreads', line: -1.5 },
        },
      ],
    }),
  ];
}
