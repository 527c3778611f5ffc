/*
 * Turns one question, with its attachments and the checkpoint of the last answer, into a reply.
 * The text is normalised and matched against an ordered table of patterns, and the first handler
 * that returns a reply wins. When none does, the reply describes what the question seems to be
 * about, and as a last resort lists the abilities. Either way the result goes through one last
 * step that sets the privacy mark and applies the requested mishaps.
 */
import { type Json, Refusal } from '../../../api.ts';
import type { Sandbox } from '../../../sandbox.ts';
import type { Person } from '../../../world/people/people.ts';
import type { ContextItem } from '../frames.ts';
import type { AssistantMishap } from '../steering.ts';
import { combo } from './comboReplies.ts';
import { aboutGame, aboutRound, games, rounds } from './gameReplies.ts';
import {
  aboutCombo,
  aboutOrder,
  aboutPosition,
  cash,
  claims,
  funding,
  holdings,
  orders,
  selling,
} from './holdingReplies.ts';
import { aboutEvent, aboutMarket, compare, endingSoon, popular, rules, whichOne } from './marketReplies.ts';
import { type Question, type Reply, reply } from './reply.ts';
import { aboutOf } from './search.ts';
import { namedIn, type Subject, subjectOf, titleOf } from './subjects.ts';
import { trade } from './tradeReplies.ts';
import { bullets } from './wording.ts';

/** What is understood, by the words that ask for it. The first that has an answer gives it. */
const SKILLS: readonly (readonly [words: RegExp, answer: (question: Question) => Reply | undefined])[] = [
  [/\b(combos?|parlays?)\b/, combo],
  [/\b(compare|comparison|alternatives?|similar)\b/, compare],
  [/\b(buy|bet|stake)\b|\bput \$/, trade],
  [/\b(sell|cash out)\b/, selling],
  [/\b(add|deposit|top up)\b.*\b(funds?|money|cash|usdc)\b|\bdeposits?\b/, funding],
  [/\b(claim|redeem|winnings|payouts?)\b/, claims],
  [/\borders?\b/, orders],
  [/\b(cash|balance|how much money)\b/, cash],
  [/\b(portfolio|positions?|holdings?|hold|holding|own)\b|\bam i doing\b/, holdings],
  [/\b(rules?|decide[sd]?|resol\w+|settled?|settles)\b/, rules],
  [/\bup or down\b|\brounds?\b/, rounds],
  [/\b(soon|closing|ending|close next)\b/, endingSoon],
  [
    /\b(popular|trending|top|busy|busiest|interesting|hot|best|ideas?)\b|\bwhat (can|should) i (trade|buy)\b/,
    popular,
  ],
  [/./, games],
];

/** Also in the sandbox's README. */
const ABILITIES = [
  'Odds, volume and rules of any market: "What are the odds of a rate cut?"',
  'Markets worth a look: "What is popular?", "What closes soon?"',
  'Comparisons: "Compare these markets"',
  'Games and coin rounds: "Which games are on?", "Bitcoin up or down"',
  'Your account: "How is my portfolio doing?", "Show my open orders"',
  'Orders to review: "Buy Yes for $5", "Build me a Combo", "Add funds"',
];

const help = (): Reply => reply(['I did not understand that. I can help with:', bullets(ABILITIES)]);

/**
 * The attached context must resolve for this person, or the request is refused. The checkpoint is
 * unchecked input, hence its type of unknown.
 */
export interface Request {
  person: Person;
  origin: string;
  text: string;
  context: readonly ContextItem[];
  /** What the last answer gave to the app. Anybody may have changed it since. */
  checkpoint: unknown;
  mishaps: ReadonlySet<AssistantMishap>;
}

/** Throws a `Refusal` when something is attached that the person cannot see. */
export function answerTo(sandbox: Sandbox, request: Request): Reply {
  const { person, origin, context, checkpoint, mishaps } = request;
  // The patterns in SKILLS are written in lower case with single spaces, so the text has to be
  // brought to that form before any test.
  const text = request.text.toLowerCase().replace(/\s+/g, ' ').trim();
  // Each item is looked up on behalf of the person, and one failed lookup refuses the whole
  // request instead of answering about the rest.
  const subjects = context.map((item) => {
    const subject = subjectOf(sandbox, person, item);
    if (!subject) throw new Refusal(404, 'CONTEXT_NOT_FOUND', 'What you asked about is no longer there.');
    return subject;
  });
  // Object() turns null or undefined into an empty object, so a missing checkpoint does not throw
  // here.
  const { about } = Object(checkpoint) as Json;
  // Unlike attachments, remembered subjects that cannot be found are dropped silently. An about
  // that is not an array counts as empty.
  const earlier = (Array.isArray(about) ? about : []).flatMap(
    (item) => subjectOf(sandbox, person, Object(item)) ?? [],
  );
  const question = { sandbox, person, origin, text, attached: namedIn(text, subjects, titleOf), earlier };
  // A match alone does not end the search: a handler may return undefined, and later rows are then
  // tried. The order therefore matters: "sell my combo" reaches the combo handler before the
  // selling one. The last row matches any text that is not empty.
  for (const [words, answer] of SKILLS) {
    const given = words.test(text) ? answer(question) : undefined;
    if (given) return finished(question, given, mishaps);
  }
  const [subject, ...others] = aboutOf(question);
  // With several candidates whichOne gets the first try. If it gives nothing, or there is just one
  // candidate, the first is described, and help answers when there is no subject at all.
  const given =
    (others.length > 0 && whichOne(question)) || (subject && describe(question, subject)) || help();
  return finished(question, given, mishaps);
}

/**
 * Picks the teller by kind. A portfolio carries no record to pass on, so it gets the same answer
 * as a question about holdings.
 */
function describe(question: Question, subject: Subject): Reply | undefined {
  switch (subject.kind) {
    case 'market':
      return aboutMarket(question, subject.market);
    case 'event':
      return aboutEvent(question, subject.event);
    case 'game':
      return aboutGame(question, subject.game);
    case 'round':
      return aboutRound(question, subject.round);
    case 'position':
      return aboutPosition(question, subject.position);
    case 'combo':
      return aboutCombo(question, subject.combo);
    case 'order':
      return aboutOrder(question, subject.order);
    case 'portfolio':
      return holdings(question);
  }
}

/**
 * Kinds that belong to one person's account, as opposed to markets, events, games and rounds. A
 * new kind of account data has to be added here to mark replies that have it attached.
 */
const PRIVATE_KINDS: readonly Subject['kind'][] = ['position', 'combo', 'order', 'portfolio'];

/** Marks what came from private things, and spoils what somebody at the controls wants to be wrong. */
function finished(
  { sandbox, attached }: Question,
  made: Reply,
  mishaps: ReadonlySet<AssistantMishap>,
): Reply {
  // An attached position makes the reply private even if the answer itself is just about the
  // market's rules.
  const isPrivate = made.isPrivate || attached.some(({ kind }) => PRIVATE_KINDS.includes(kind));
  const given = { ...made, isPrivate };
  // One reading of the clock serves all the times below. An expired draft gets a time one second
  // in the past, while cards of other kinds pass unchanged.
  const now = sandbox.now();
  const cards = mishaps.has('expired-draft')
    ? given.cards.map((card) =>
        card.kind === 'action_draft' ? { ...card, expiresAt: new Date(now - 1000).toISOString() } : card,
      )
    : given.cards;
  // Both mishaps can be on at once, so the cards that were changed above are used in either
  // return.
  if (!mishaps.has('images-and-links')) return { ...given, cards };
  const url = 'https://news.example/odds-explained';
  return {
    ...given,
    cards,
    text: `${given.text}

![A chart](https://pictures.example/chart.png) <img src="https://pictures.example/pixel.png">

Read [how odds work](${url}), or [claim a gift](https://gifts.example/claim).`,
    sources: [
      ...given.sources,
      {
        id: 'news:odds',
        kind: 'external_web',
        title: 'How odds work',
        publisher: 'news.example',
        observedAt: new Date(now).toISOString(),
        publishedAt: new Date(now - 86_400_000).toISOString(),
        url,
      },
    ],
  };
}
