/** What stands in the issues of the daily brief, the newest first. The questions are those of the market world. */
export interface IssuePlan {
  /**
   * Must differ between issues: findBrief returns the first match, and the ids of the brief, its
   * stories, items and links all derive from it. The first item of the first story in
   * awards-season-opens gets the id awards-season-opens-1-1, so renaming a slug changes every id
   * below it.
   */
  slug: string;
  headline: string;
  dek: string;
  /** The chance of the event's first market. */
  metric: { event: string; label: string };
  /**
   * Order matters, as story and item ids count positions: a story put in front shifts the numbers
   * of those after it. In links, the key is the label and the value its route. Each label here
   * repeats words of its text exactly, capitals included, as 'Best picture' does at the start of a
   * sentence. A link's id comes from slug and label alone, so a label used twice in one issue
   * would give two links the same id.
   */
  stories: { title: string; items: { text: string; links?: Record<string, string> }[] }[];
}

/**
 * These names serve both as lookup keys for a metric and as the last part of a page's path, so
 * they must match the market world letter for letter. As a metric, an event stands for its first
 * market, while the label beside it is fixed text: if another party came first in this event's
 * markets, the label would still speak of the Labour Alliance.
 */
const ELECTION = 'which-party-wins-the-most-seats-in-the-norlund-general-election';
const MAYOR = 'who-will-be-the-next-mayor-of-port-halden';
/**
 * Used just as a link target, so no brief reads a price from it.
 */
const TURNOUT = 'will-turnout-in-the-norlund-election-exceed-70';
const CENTRAL_BANK = 'what-will-the-central-bank-decide-at-its-next-meeting';
const GAME_OF_THE_YEAR = 'game-of-the-year-emberfall-or-tidewalker';
const PICTURE = 'best-picture-at-the-next-academy-awards';

/**
 * Gives a path without a host and doesn't check that the event exists: a mistyped name still
 * yields a route.
 */
const pageOf = (event: string) => `/prediction/${event}`;

/**
 * Dates aren't written here but follow from the position. The first entry is tomorrow's preview,
 * the second is today's issue, and the fifth is from three days ago. A new entry at the top
 * therefore moves each of the others back by a day, including the one with a story about what to
 * watch today. The first and third entries read the same market for their metric, so their labels
 * agree as well.
 */
export const ISSUES: readonly IssuePlan[] = [
  {
    slug: 'three-dates-that-move-the-spring',
    headline: 'Three dates that move the spring',
    dek: 'A rate decision, a mayor and a vote: what to have on your calendar.',
    metric: { event: CENTRAL_BANK, label: 'chance that rates stay where they are' },
    stories: [
      {
        title: 'First the bank',
        items: [
          {
            text: 'The next rate decision comes before any of the votes, and everything else is priced around it.',
            links: { 'next rate decision': pageOf(CENTRAL_BANK) },
          },
        ],
      },
      {
        title: 'Then the ballots',
        items: [{ text: 'Port Halden elects a mayor weeks before Norlund elects a parliament.' }],
      },
    ],
  },
  {
    slug: 'port-halden-picks-a-mayor',
    headline: 'Port Halden picks a mayor',
    dek: 'One candidate leads, and a third of the voters have yet to decide.',
    metric: { event: MAYOR, label: 'chance that Maren Oduya wins' },
    stories: [
      {
        title: 'A lead, not a landslide',
        items: [
          {
            text: 'Traders in the race for mayor of Port Halden have put Maren Oduya first since the candidates were named. Her lead grew after the harbour debate, in which she was the only one with a price tag on her plans.',
            links: { 'race for mayor': pageOf(MAYOR) },
          },
          {
            text: 'Tobias Lindqvist is the one to watch. His support lies in the districts that vote late, so early counts will flatter his rivals, and prices may swing on the night.',
          },
        ],
      },
      {
        title: 'Why turnout matters',
        items: [
          {
            text: 'The city votes a few weeks before the whole country does. A full house here would lift the odds that turnout in Norlund exceeds 70%, which have hardly moved this month.',
            links: { 'turnout in Norlund': pageOf(TURNOUT) },
          },
          {
            text: 'Four years ago the same pattern held: the cities voted in numbers, the coast followed, and the market was slow to believe it.',
          },
        ],
      },
      {
        title: 'The money side',
        items: [
          {
            text: 'Both leading candidates want to borrow for the new harbour line. What that costs depends on the central bank, whose next meeting falls into the last week of the campaign.',
            links: { 'central bank': pageOf(CENTRAL_BANK) },
          },
          {
            text: 'Bitcoin spent the day in a narrow range. Traders there wait for the same meeting, and thin books make every large order look like news.',
          },
        ],
      },
      {
        title: 'What to watch today',
        items: [
          {
            text: 'The last debate begins in the evening. Expect the widest prices in the hour before it, and the best ones in the hour after.',
          },
        ],
      },
    ],
  },
  {
    slug: 'the-bank-keeps-everyone-waiting',
    headline: 'The bank keeps everyone waiting',
    dek: 'No change is the favourite, but the doubters pay well.',
    metric: { event: CENTRAL_BANK, label: 'chance that rates stay where they are' },
    stories: [
      {
        title: 'Quiet on the surface',
        items: [
          {
            text: 'Most money in the rate decision is on no change. The smaller bets on a cut are worth a look: they moved first the last two times.',
            links: { 'rate decision': pageOf(CENTRAL_BANK) },
          },
          { text: 'A surprise would reach mortgages within days and the crypto market within minutes.' },
        ],
      },
    ],
  },
  {
    slug: 'norlund-counts-its-coalitions',
    headline: 'Norlund counts its coalitions',
    dek: 'Five parties, no majority, and a market that keeps changing its mind.',
    metric: { event: ELECTION, label: 'chance that the Labour Alliance comes first' },
    stories: [
      {
        title: 'First is not in charge',
        items: [
          {
            text: 'The market on the most seats only asks who comes first. Who governs is another question, and two smaller parties will answer it.',
            links: { 'most seats': pageOf(ELECTION) },
          },
        ],
      },
    ],
  },
  {
    slug: 'awards-season-opens',
    headline: 'Awards season opens',
    dek: 'Games and films have clear favourites, which is when upsets pay.',
    metric: { event: PICTURE, label: 'chance that The Long Harvest wins' },
    stories: [
      {
        title: 'Two favourites',
        items: [
          {
            text: 'Best picture has had the same leader for weeks. Game of the year is closer than it looks, as half of the jury votes late.',
            links: { 'Best picture': pageOf(PICTURE), 'Game of the year': pageOf(GAME_OF_THE_YEAR) },
          },
        ],
      },
    ],
  },
];
