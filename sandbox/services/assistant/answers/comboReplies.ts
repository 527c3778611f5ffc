/*
 * Drafts combos, meaning several picks that must all win, for the person to review. Attached
 * subjects are turned into picks, and without any, two sets of ideas are taken from busy events. A
 * wanted pick becomes a leg if the catalogue of combos offers it, and the draft is marked
 * unavailable as soon as the venue's check reports an issue with the legs. Ready drafts and the
 * two ideas are explained with their joint chance and payout, and refused picks with the reason.
 */
import type {
  AssistantActionDraftArtifact,
  AssistantComboLeg,
} from '../../../../src/core/predictions/assistant/assistantRecords.ts';
import { HOUR } from '../../../world/markets/catalogue/worldModel.ts';
import { listedEvents } from '../../../world/markets/eventLists.ts';
import { comboEligibility, eventImage } from '../../../world/markets/unified.ts';
import { findToken, quoteOf, type TokenPlace } from '../../../world/markets/world.ts';
import { isRemovedLeg, issuesOf } from '../../../world/venue/comboLegs.ts';
import { type ComboLeg, jointChanceOf } from '../../../world/venue/heldCombos.ts';
import { priceOf } from './accounts.ts';
import { draft } from './drafts.ts';
import type { Place } from './marketCards.ts';
import { type Question, type Reply, reply } from './reply.ts';
import { guide, liveSource } from './sources.ts';
import { marketsOf } from './subjects.ts';
import { readWish, sideIn } from './tradeReplies.ts';
import { bullets, dollars, percent } from './wording.ts';

/** The outcome as a pick, if the catalogue of combos has it. */
function legOf({ sandbox }: Place, place: TokenPlace): ComboLeg | undefined {
  // Undefined stands for "cannot be a leg", and callers rely on it to drop or list the pick. Both
  // the market's eligibility and the removal of the single leg are checked.
  const eligibility = comboEligibility(sandbox, place.market);
  if (eligibility.state !== 'eligible') return undefined;
  const leg = { ...place, positionId: eligibility.comboPositionIds[place.outcome] };
  return isRemovedLeg(sandbox, leg) ? undefined : leg;
}

function shownLeg({ sandbox, origin }: Place, leg: ComboLeg): AssistantComboLeg {
  const { market, outcome, positionId } = leg;
  // Eligibility is asked again, as a leg does not carry the revision. If the market is no longer
  // eligible, the revision reads "unknown" and the time of the check is left out.
  const eligibility = comboEligibility(sandbox, market);
  return {
    unifiedMarketId: `polymarket:${market.id}`,
    slug: market.slug,
    conditionId: market.conditionId,
    normalOrderTokenId: market.tokenIds[outcome],
    comboPositionId: positionId,
    comboSide: outcome === 0 ? 'YES' : 'NO',
    outcomeIndex: outcome,
    outcomeLabel: market.outcomes[outcome],
    marketTitle: market.question,
    eventTitle: market.event.title,
    imageUrl: `${origin}${eventImage(market.event)}`,
    indicativePrice: priceOf(sandbox, leg),
    ...(eligibility.state === 'eligible'
      ? { catalogRevision: eligibility.revision, checkedAt: eligibility.checkedAt }
      : { catalogRevision: 'unknown' }),
  };
}

function comboDraft(
  question: Question,
  title: string,
  wanted: readonly TokenPlace[],
  amount: string | undefined,
): AssistantActionDraftArtifact {
  // Picks that are not offered fall out here, but comboSelections below still names every wanted
  // one, so the app can show what was asked for.
  const legs = wanted.flatMap((place) => legOf(question, place) ?? []);
  // The wanted count is passed along because legs alone no longer tells that picks were dropped.
  // Just the first issue decides the code.
  const [issue] = issuesOf(question.sandbox, legs, wanted.length);
  // The draft may not outlive the market that closes first, hence the smallest endsAt. With no
  // picks Math.min gives Infinity, which leaves the draft's own limit in force.
  return draft(
    question,
    'review_combo',
    title,
    {
      amount,
      readiness: issue ? 'unavailable' : 'ready',
      ...(issue && { unavailableCode: issue.code }),
      comboLegs: legs.map((leg) => shownLeg(question, leg)),
      comboSelections: wanted.map(({ market, outcome }) => ({
        unifiedMarketId: `polymarket:${market.id}`,
        outcomeIndex: outcome,
        outcomeLabel: market.outcomes[outcome],
        marketTitle: market.question,
      })),
    },
    Math.min(...wanted.map(({ market }) => market.event.endsAt)),
  );
}

/** One pick of each busy event whose chance lies between the two, the busiest first. */
function ideas(
  question: Question,
  least: number,
  most: number,
  without: readonly TokenPlace[] = [],
): ComboLeg[] {
  // Events that close within an hour, up-or-down rounds and events already picked are left out
  // before sorting by the day's volume. The range of chances includes both ends.
  const { sandbox } = question;
  return listedEvents(sandbox, ['polymarket'])
    .filter((event) => event.endsAt > sandbox.now() + HOUR && event.odds.kind !== 'round')
    .filter((event) => !without.some(({ market }) => market.event === event))
    .sort((one, other) => other.volume24h - one.volume24h)
    .flatMap((event) => {
      // Both sides of each market are candidates: with outcome 0 at 0.3, outcome 1 at 0.7 fits a
      // range from 0.6 to 0.92.
      const places = event.markets.flatMap((market) =>
        ([0, 1] as const).map((outcome): TokenPlace => ({ market, outcome })),
      );
      const fitting = places.filter((place) => {
        const price = priceOf(sandbox, place);
        return price >= least && price <= most;
      });
      // Unavailable places are removed before the cut to one, so the next fitting place of the
      // event can step in.
      return fitting.flatMap((place) => legOf(question, place) ?? []).slice(0, 1);
    });
}

/**
 * At exactly 0.5 outcome 0 is chosen.
 */
const likelier = ({ sandbox }: Question, market: TokenPlace['market']): 0 | 1 =>
  quoteOf(sandbox, market).price >= 0.5 ? 0 : 1;

/**
 * Size of a suggested combo, and the size up to which a single attached pick is filled.
 */
const PICKS = 3;

/** Drafts a combo of the attached picks, or two ideas when there are none. */
export function combo(question: Question): Reply {
  const { sandbox, text, attached } = question;
  const { amount } = readWish(text);
  // Each subject gives its first market. With several attached, a side named in the text could not
  // be assigned to one of them, so the subject's own outcome counts. The likelier side is the
  // fallback, and ?? keeps an outcome of 0 from being taken for a missing one.
  const given = attached.flatMap((subject): TokenPlace[] =>
    marketsOf(sandbox, subject)
      .slice(0, 1)
      .map((pick) => ({
        market: pick.market,
        outcome: (attached.length > 1 ? pick.outcome : sideIn(text, pick)) ?? likelier(question, pick.market),
      })),
  );
  if (given.length === 0) {
    // The ranges share their bound, so a pick at exactly 0.6 may appear in both ideas.
    const [safer, bolder] = [ideas(question, 0.6, 0.92), ideas(question, 0.3, 0.6)];
    const drafts = [
      comboDraft(question, 'Three favourites', safer.slice(0, PICKS), amount),
      comboDraft(question, 'Three close calls', bolder.slice(0, PICKS), amount),
    ];
    return tell(question, 'Here are two ideas, from markets that are busy today.', drafts);
  }
  // A single pick is filled up with ideas from other events, one given and two added making three.
  // The word "exact" in the text keeps it alone.
  const isWhole = given.length > 1 || text.includes('exact');
  const picks = isWhole ? given : [...given, ...ideas(question, 0.55, 0.9, given).slice(0, PICKS - 1)];
  const made = comboDraft(question, `Combo of ${picks.length} picks`, picks, amount);
  if (made.payload.readiness === 'ready') return tell(question, 'Here is your Combo.', [made]);
  // If every pick is offered by itself, the trouble lies in their combination, and the message of
  // the first issue explains it instead of a list.
  const lost = picks.filter((place) => !legOf(question, place));
  return reply(
    [
      'These picks cannot be bought together.',
      lost.length > 0
        ? bullets(lost.map(({ market }) => `${market.question} is not offered in Combos now`))
        : issuesOf(
            sandbox,
            picks.flatMap((place) => legOf(question, place) ?? []),
          )[0]?.message,
    ],
    { cards: [made], sources: [guide(sandbox, 'combos', 'What can be combined')] },
  );
}

function tell(question: Question, lead: string, drafts: AssistantActionDraftArtifact[]): Reply {
  const { sandbox } = question;
  const lines = drafts.map(({ title, payload }) => {
    // The payload holds token ids, so the legs are looked up again by token to work out the
    // chance.
    const legs = (payload.comboLegs ?? []).flatMap(
      ({ normalOrderTokenId }) => findToken(sandbox, normalOrderTokenId) ?? [],
    );
    const chance = jointChanceOf(sandbox, legs);
    // Without an amount the example is worked out for $10.
    const stake = Number(payload.amount ?? 10);
    // A winning share pays $1, so the payout is the stake divided by the chance, rounded down to
    // whole dollars: $10 at a chance of 0.3 shows $33.
    return `**${title}**: all of them win with a chance of ${percent(chance)}, so ${dollars(stake)} would pay about ${dollars(Math.floor(stake / chance))}`;
  });
  return reply(
    [
      lead,
      bullets(lines),
      'The chances come from the live order books. One lost pick loses the whole stake, and nothing is bought before you have reviewed it.',
    ],
    { cards: drafts, sources: [...drafts.map(liveSource), guide(sandbox, 'combos', 'How Combos pay')] },
  );
}
