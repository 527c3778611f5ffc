/*
 * Holds a hand-written list of standing questions and gives them to the `Planner`, one call for
 * each event. `ask` takes a single question with one chance, `choose` several answers with a
 * chance each, and `above` a row of rungs over one quantity. The functions return nothing and keep
 * no state, so whatever comes of the events is up to the planner. The texts carry the placeholders
 * `{name}`, `{end}`, `{rung}` and `___`, and `days` says how far off the end is.
 */
import type { Planner } from './plans.ts';

/** Questions that stay open for weeks and months, and some that were decided lately. */
export function planStandingEvents(plan: Planner): void {
  // No group needs another to have run before it. The order of these calls is just the order in
  // which the planner gets the events.
  politics(plan);
  economyAndFinance(plan);
  technology(plan);
  culture(plan);
  world(plan);
  sportsFutures(plan);
  decidedLately(plan);
  partlyResolved(plan);
  esportsFutures(plan);
}

/**
 * The fixed decimal keeps the labels of a ladder alike: the rung 3.0 reads "3.0%", where the bare
 * number would give "3%".
 */
const percent = (value: number) => `${value.toFixed(1)}%`;
/**
 * Naming the locale gives 4000 as "$4,000" whatever the settings of the machine.
 */
const dollars = (value: number) => `$${value.toLocaleString('en-US')}`;

function politics(plan: Planner): void {
  // Exactly one answer comes true, so the chances add up to 1: 0.41 + 0.33 + 0.15 + 0.08 + 0.03.
  // An answer that is added has to take its share from the others.
  plan.choose(
    'Which party wins the most seats in the Norlund general election?',
    'Will the {name} win the most seats in the Norlund general election?',
    { tags: ['politics', 'elections', 'global-elections'], days: 61, volume: 1_284_000, motif: 'elections' },
    {
      'Labour Alliance': 0.41,
      'Conservative Union': 0.33,
      'Green Coalition': 0.15,
      'Centre Party': 0.08,
      'Reform List': 0.03,
    },
  );
  plan.choose(
    'Who will be the next mayor of Port Halden?',
    'Will {name} be the next mayor of Port Halden?',
    { tags: ['politics', 'elections'], days: 24, volume: 412_000, motif: 'elections' },
    { 'Maren Oduya': 0.52, 'Tobias Lindqvist': 0.27, 'Ines Carvalho': 0.14, 'Rafael Stone': 0.07 },
  );
  // A single question has one number, the chance of "Yes"; "No" has the rest, here 0.63. With
  // `{end}` in place of a written date, the text does not go stale when `days` changes.
  plan.ask(
    'Will the Senate pass the transport bill by {end}?',
    { tags: ['politics', 'congress'], days: 38, volume: 236_000 },
    0.37,
  );
  // Nerves of 1 are usual, so at 1.4 this price moves more than that of the bill above, which
  // leaves the field out.
  plan.ask(
    'Government shutdown before {end}?',
    { tags: ['politics', 'congress', 'economy'], days: 45, volume: 689_000, nerves: 1.4 },
    0.22,
  );
  plan.ask(
    'Will a new Supreme Court justice be confirmed by {end}?',
    { tags: ['politics', 'courts'], days: 110, volume: 74_500 },
    0.16,
  );
  // The keys are words for a reason: an object puts keys that are whole numbers, such as 2, ahead
  // of the others in rising order, whereas words stay as written.
  plan.choose(
    'How many cabinet members leave office this quarter?',
    'Cabinet members who leave office this quarter: {name}?',
    { tags: ['politics', 'cabinet'], days: 70, volume: 58_200 },
    { None: 0.34, One: 0.38, Two: 0.18, 'Three or more': 0.1 },
  );
  plan.ask(
    'Will turnout in the Norlund election exceed 70%?',
    { tags: ['politics', 'elections', 'global-elections'], days: 62, volume: 41_800, motif: 'elections' },
    0.58,
  );
  plan.ask(
    'Voting age lowered to 16 in Norlund by {end}?',
    { tags: ['politics', 'world'], days: 160, volume: 12_900 },
    0.09,
  );
}

function economyAndFinance(plan: Planner): void {
  plan.choose(
    'What will the central bank decide at its next meeting?',
    'Will the central bank announce a "{name}" decision at its next meeting?',
    { tags: ['economy', 'fed', 'finance'], days: 19, volume: 2_470_000, nerves: 1.3 },
    { 'No change': 0.62, '25 bps cut': 0.33, '50 bps cut': 0.03, 'Rate hike': 0.02 },
  );
  // Unlike the answers of `choose`, several rungs can come true together: inflation of 3.05 is
  // above 3.0 and above each rung below it. The chances therefore need not add up to 1 and follow
  // from the centre and the scale. The rung 2.6 lies two scales under the centre, as 0.3 / 0.15 is
  // 2.
  plan.above(
    'Annual inflation in the next report above ___?',
    'Will annual inflation be above {rung} in the next report?',
    { tags: ['economy', 'inflation'], days: 12, volume: 318_000 },
    { centre: 2.9, scale: 0.15, rungs: [2.6, 2.7, 2.8, 2.9, 3.0, 3.1], label: percent },
  );
  plan.above(
    'Unemployment rate in the next jobs report above ___?',
    'Will the unemployment rate be above {rung}?',
    { tags: ['economy', 'jobs'], days: 9, volume: 141_000 },
    { centre: 4.3, scale: 0.12, rungs: [4.1, 4.2, 4.3, 4.4, 4.5], label: percent },
  );
  plan.ask('Recession declared by {end}?', { tags: ['economy'], days: 210, volume: 203_000 }, 0.13);
  // The title covers the whole ladder and so has `___` where each question has its own `{rung}`;
  // `{end}` stands in both.
  plan.above(
    '30-year mortgage rate on {end} above ___?',
    'Will the average 30-year mortgage rate be above {rung} on {end}?',
    { tags: ['economy', 'housing'], days: 33, volume: 38_600 },
    { centre: 6.3, scale: 0.2, rungs: [6.0, 6.2, 6.4, 6.6], label: percent },
  );
  plan.choose(
    'Largest company by market value on {end}?',
    'Will {name} be the largest company by market value on {end}?',
    { tags: ['finance', 'stocks', 'tech', 'nvidia'], days: 40, volume: 846_000 },
    { NVIDIA: 0.64, Microsoft: 0.18, Apple: 0.11, Alphabet: 0.06, Amazon: 0.01 },
  );
  // Rungs need not be evenly spaced: the last step is 200 and the others are 100. The centre of
  // 4020 falls between the rungs 4000 and 4100.
  plan.above(
    'Gold above ___ on {end}?',
    'Will gold be above {rung} an ounce on {end}?',
    { tags: ['finance', 'commodities'], days: 31, volume: 227_000, nerves: 1.5 },
    { centre: 4020, scale: 130, rungs: [3700, 3800, 3900, 4000, 4100, 4200, 4400], label: dollars },
  );
  // The scale is in the unit of the quantity, 4 dollars a barrel here against 130 an ounce for
  // gold, so it has to be set along with the centre.
  plan.above(
    'Crude oil above ___ on {end}?',
    'Will crude oil be above {rung} a barrel on {end}?',
    { tags: ['finance', 'commodities', 'economy'], days: 31, volume: 96_400, nerves: 1.5 },
    { centre: 63, scale: 4, rungs: [55, 60, 65, 70, 75], label: dollars },
  );
  plan.ask(
    'S&P 500 closes the month higher than it began?',
    { tags: ['finance', 'stocks'], days: 17, volume: 174_000, nerves: 1.8 },
    0.61,
  );
  plan.ask(
    'Will Bramwell Foods complete its merger with Oakridge by {end}?',
    { tags: ['finance', 'companies', 'business'], days: 84, volume: 22_100 },
    0.71,
  );
}

function technology(plan: Planner): void {
  // The display category comes first among the tags. Here that is `ai`, while the `tech` behind it
  // is what the explore page's category of that name filters by.
  plan.choose(
    'Which company has the best AI model at the end of the month?',
    'Will {name} have the best AI model at the end of the month?',
    { tags: ['ai', 'tech'], days: 18, volume: 1_092_000, nerves: 1.2 },
    { Google: 0.44, OpenAI: 0.27, Anthropic: 0.21, xAI: 0.06, Meta: 0.02 },
  );
  plan.ask(
    'Will an AI system win gold at the next mathematics olympiad?',
    { tags: ['ai', 'science'], days: 270, volume: 63_700 },
    0.78,
  );
  plan.ask(
    'Foldable iPhone announced by {end}?',
    { tags: ['tech', 'companies'], days: 190, volume: 88_300 },
    0.46,
  );
  // The ranges have to meet without a gap or an overlap, so that any count has one answer: 11
  // belongs to the second, 12 to the third, and 16 to the last.
  plan.choose(
    'How many people fly to orbit this quarter?',
    'Will {name} people fly to orbit this quarter?',
    { tags: ['science', 'space', 'tech'], days: 72, volume: 31_500, motif: 'space' },
    { 'fewer than 8': 0.22, '8 to 11': 0.41, '12 to 15': 0.28, 'more than 15': 0.09 },
  );
  plan.ask(
    'Starship reaches orbit and lands by {end}?',
    { tags: ['science', 'space'], days: 95, volume: 265_000, motif: 'space' },
    0.34,
  );
  plan.ask(
    'Driverless taxis in five more cities by {end}?',
    { tags: ['tech', 'ai'], days: 130, volume: 47_900 },
    0.55,
  );
  plan.ask(
    'Will a room-temperature superconductor be confirmed by {end}?',
    { tags: ['science'], days: 300, volume: 9_400 },
    0.02,
  );
}

function culture(plan: Planner): void {
  plan.choose(
    'Best Picture at the next Academy Awards?',
    'Will "{name}" win Best Picture?',
    { tags: ['culture', 'movies', 'awards'], days: 150, volume: 534_000 },
    {
      'The Long Harvest': 0.36,
      'Salt and Signal': 0.24,
      'A Quiet Republic': 0.16,
      'Night Ferry': 0.13,
      Marigold: 0.07,
      'The Ninth Floor': 0.04,
    },
  );
  // The rungs count millions, so the label adds the "M" itself: 40 becomes "$40M", where `dollars`
  // would make it "$40".
  plan.above(
    'Opening weekend of "Night Ferry" above ___?',
    'Will "Night Ferry" open above {rung}?',
    { tags: ['culture', 'movies'], days: 5, volume: 83_900, nerves: 1.4 },
    { centre: 62, scale: 9, rungs: [40, 50, 60, 70, 80], label: (rung) => `$${rung}M` },
  );
  plan.choose(
    'Most streamed artist of the year?',
    'Will {name} be the most streamed artist of the year?',
    { tags: ['culture', 'music'], days: 78, volume: 372_000, motif: 'music' },
    { 'Mira Vale': 0.48, 'The Lanterns': 0.31, 'Kofi Brandt': 0.13, 'Neon Harbor': 0.08 },
  );
  plan.ask(
    'Will "Harbor Lights" be renewed for a third season by {end}?',
    { tags: ['culture', 'tv'], days: 57, volume: 18_300 },
    0.67,
  );
  plan.choose(
    'Who wins the song contest final?',
    'Will {name} win the song contest final?',
    { tags: ['culture', 'music', 'awards'], days: 29, volume: 298_000, motif: 'music' },
    { Sweden: 0.29, Italy: 0.22, Ukraine: 0.17, France: 0.14, Finland: 0.11, Spain: 0.07 },
  );
  // The names at the end take the place of "Yes" and "No". The chance belongs to the first, so
  // "Emberfall" has 0.57 and "Tidewalker" the other 0.43.
  plan.ask(
    'Game of the Year: "Emberfall" or "Tidewalker"?',
    { tags: ['culture', 'gaming'], days: 52, volume: 66_200, motif: 'esports' },
    0.57,
    ['Emberfall', 'Tidewalker'],
  );
  // A count has no unit, so `String` gives the bare number as its label: 3 becomes "3".
  plan.above(
    'How often will the host mention "tariff" during the debate?',
    'Will the host mention "tariff" {rung} times or more during the debate?',
    { tags: ['mentions', 'politics'], days: 6, volume: 119_000 },
    { centre: 8, scale: 3, rungs: [3, 6, 9, 12, 15], label: String },
  );
  // As with the people in orbit, the ranges join up: 79 ends one and 80 begins the next, and 100
  // falls into the last.
  plan.choose(
    '# of tweets by the space agency this week?',
    'Will the space agency post {name} tweets this week?',
    { tags: ['mentions', 'space'], days: 4, volume: 52_700 },
    { 'under 60': 0.12, '60–79': 0.31, '80–99': 0.37, '100 or more': 0.2 },
  );
}

function world(plan: Planner): void {
  plan.ask(
    'Ceasefire in the Strait of Varna by {end}?',
    { tags: ['geopolitics', 'world'], days: 48, volume: 921_000, motif: 'world', nerves: 1.3 },
    0.28,
  );
  plan.ask(
    'Will Norlund and Estara sign a border treaty by {end}?',
    { tags: ['geopolitics', 'world'], days: 88, volume: 143_000, motif: 'world' },
    0.43,
  );
  plan.choose(
    'Host city of the next climate summit?',
    'Will {name} host the next climate summit?',
    { tags: ['world', 'climate-science', 'climate'], days: 66, volume: 27_600, motif: 'world' },
    { Nairobi: 0.46, Bangkok: 0.3, Lisbon: 0.17, Santiago: 0.07 },
  );
  plan.ask(
    'Hottest year on record?',
    { tags: ['climate-science', 'climate', 'weather'], days: 79, volume: 187_000, motif: 'weather' },
    0.72,
  );
  plan.choose(
    'How many named Atlantic storms this season?',
    'Will there be {name} named Atlantic storms this season?',
    { tags: ['climate-science', 'weather'], days: 47, volume: 64_900, motif: 'weather' },
    { '11 or fewer': 0.11, '12 to 14': 0.33, '15 to 17': 0.37, '18 or more': 0.19 },
  );
  plan.ask(
    'Magnitude 7.5 earthquake by {end}?',
    { tags: ['climate-science', 'world'], days: 21, volume: 33_800, motif: 'world' },
    0.31,
  );
  plan.ask(
    'New pandemic declared by {end}?',
    { tags: ['world', 'health'], days: 240, volume: 40_300, motif: 'health' },
    0.04,
  );
}

function sportsFutures(plan: Planner): void {
  // The seven teams named here share the whole chance of 1, so a further team can only come in by
  // lowering the others.
  plan.choose(
    'NBA champion',
    'Will {name} win the NBA championship?',
    { tags: ['sports', 'nba', 'basketball'], days: 235, volume: 738_000, motif: 'basketball' },
    {
      'Oklahoma City': 0.31,
      Denver: 0.18,
      Boston: 0.14,
      Cleveland: 0.12,
      'New York': 0.11,
      Houston: 0.08,
      Minnesota: 0.06,
    },
  );
  plan.choose(
    'English Premier League winner',
    'Will {name} win the English Premier League?',
    { tags: ['sports', 'epl', 'soccer'], days: 218, volume: 1_163_000 },
    { Arsenal: 0.42, Liverpool: 0.24, 'Manchester City': 0.21, Chelsea: 0.08, Newcastle: 0.05 },
  );
  plan.choose(
    'Which nation wins the next World Cup?',
    'Will {name} win the next World Cup?',
    { tags: ['sports', 'soccer', 'world-cup'], days: 255, volume: 1_904_000 },
    {
      Spain: 0.19,
      France: 0.17,
      England: 0.14,
      Argentina: 0.14,
      Brazil: 0.13,
      Germany: 0.09,
      Portugal: 0.08,
      Netherlands: 0.06,
    },
  );
  plan.ask(
    'Marathon world record broken by {end}?',
    { tags: ['sports', 'athletics'], days: 105, volume: 24_700 },
    0.18,
  );
}

/** Its first market has resolved "No"; the others trade. */
export const PARTLY_RESOLVED_SLUG = 'who-wins-the-port-halden-chess-open';

function partlyResolved(plan: Planner): void {
  // The slug above is this title in lower case with hyphens, as `slugify` makes it, so a change to
  // the title has to be made there too. The resolved market is told by its place, which is why the
  // answer with a chance near zero must stay first; the other two, with 0.56 and 0.44, make up 1
  // between them.
  plan.choose(
    'Who wins the Port Halden chess open?',
    'Will {name} win the Port Halden chess open?',
    { tags: ['culture'], days: 52, volume: 6400 },
    { 'Jonas Berg': 0.001, 'Amara Diallo': 0.56, 'Lev Marchetti': 0.44 },
  );
}

function decidedLately(plan: Planner): void {
  // A negative number of days puts the end in the past, here by one day. The 0.74 is still only a
  // chance: nothing in this call says which outcome won.
  plan.ask(
    'Did the lunar lander touch down safely?',
    { tags: ['science', 'space'], days: -1, volume: 208_000, motif: 'space' },
    0.74,
  );
  plan.choose(
    'Nobel Peace Prize winner',
    'Will {name} win the Nobel Peace Prize?',
    { tags: ['world', 'awards'], days: -3, volume: 91_000 },
    { 'a press freedom group': 0.42, 'a relief agency': 0.35, 'a head of state': 0.23 },
  );
  // With 0 days the end is neither ahead nor behind, unlike the two events above, which ended one
  // and three days ago.
  plan.ask(
    'Will the airport strike end before the weekend?',
    { tags: ['world', 'economy'], days: 0, volume: 47_000 },
    0.51,
  );
  plan.ask(
    'Did the budget vote pass on time?',
    { tags: ['politics', 'congress'], days: 0, volume: 152_000 },
    0.44,
  );
}

function esportsFutures(plan: Planner): void {
  // The second tag names the game. `lol` here and `cs2` below have labels of their own in the
  // table of tags, since capitals alone would make them "Lol" and "Cs2".
  plan.choose(
    'League of Legends Winter Series winner',
    'Will {name} win the League of Legends Winter Series?',
    { tags: ['esports', 'lol'], days: 40, volume: 184_000 },
    { 'Solar Kings': 0.34, 'Nova Five': 0.27, 'Crimson Tide': 0.22, 'Iron Owls': 0.17 },
  );
  plan.choose(
    'Counter-Strike 2 Winter Series winner',
    'Will {name} win the Counter-Strike 2 Winter Series?',
    { tags: ['esports', 'cs2'], days: 47, volume: 131_000 },
    { Outlast: 0.39, Redline: 0.33, 'Midnight Sun': 0.28 },
  );
}
