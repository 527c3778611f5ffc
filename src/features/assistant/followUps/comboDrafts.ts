/*
 * Checks combos that arrive in an assistant's draft and reshapes them for the combo builder, for
 * question context and for display. Legs pass through getAskNuvraComboDraft before they become
 * builder picks, while selections can come from the draft itself or be derived from those checked
 * legs. Wording for an outcome starts in readComboOutcome, so the builder and the questions name a
 * pick alike. The stake parser at the end stands apart and works on typed text alone.
 */
import * as v from 'valibot';
import type { AssistantContextItem } from '@/core/predictions/assistant/assistantProtocol';
import type {
  AssistantActionDraftArtifact,
  AssistantComboLeg,
  AssistantComboSelection,
} from '@/core/predictions/assistant/assistantRecords';
import { type ComboPickInput, comboIdKey, joinQuestionAndSide } from '@/features/combos/draft/comboPick';
import { t } from '@/ui/language';
import { isPositiveDecimal, readFigures } from '../trade/tradeGrammar';

/** Combos that the assistant prepared. What is bought is checked once more here, and more strictly. */

const WrittenText = v.pipe(
  v.string(),
  v.check((text) => text.trim() !== ''),
);
/**
 * Null and undefined pass, but a blank string does not: one blank optional field makes the whole
 * leg or selection unreadable.
 */
const MaybeWrittenText = v.nullish(WrittenText);
const OutcomeIndex = v.picklist([0, 1]);

/**
 * One bad field refuses the leg, and with it the draft. indicativePrice is a share of one dollar
 * from 0 to 1, so 1.2 fails. The guards below only test the value and change nothing, so spaces
 * around a text stay in it.
 */
const ComboLeg = v.object({
  unifiedMarketId: WrittenText,
  conditionId: WrittenText,
  normalOrderTokenId: WrittenText,
  comboPositionId: WrittenText,
  outcomeLabel: WrittenText,
  marketTitle: WrittenText,
  catalogRevision: WrittenText,
  comboSide: v.picklist(['YES', 'NO']),
  outcomeIndex: OutcomeIndex,
  slug: MaybeWrittenText,
  eventTitle: MaybeWrittenText,
  imageUrl: MaybeWrittenText,
  checkedAt: MaybeWrittenText,
  indicativePrice: v.nullish(v.pipe(v.number(), v.minValue(0), v.maxValue(1))),
});

const ComboSelection = v.object({
  unifiedMarketId: WrittenText,
  outcomeIndex: OutcomeIndex,
  outcomeLabel: MaybeWrittenText,
  marketTitle: MaybeWrittenText,
});

export const isComboLeg = (value: unknown): value is AssistantComboLeg => v.is(ComboLeg, value);
export const isComboSelection = (value: unknown): value is AssistantComboSelection =>
  v.is(ComboSelection, value);

/**
 * Going over this refuses a list of legs or selections as a whole; it is not cut down to fit.
 */
const MAX_LEGS = 8;

/** Whose legs can all be read, each of another market. */
export type AskNuvraComboDraft = AssistantActionDraftArtifact & {
  payload: { comboLegs: AssistantComboLeg[] };
};

/**
 * Returns the same draft object, narrowed in type, or null. A single leg is accepted here, so an
 * unfinished combo can still be read; the minimum of two belongs to getReadyAskNuvraComboDraft.
 */
export function getAskNuvraComboDraft(draft: AssistantActionDraftArtifact): AskNuvraComboDraft | null {
  const legs = draft.payload.comboLegs ?? [];
  if (draft.action !== 'review_combo' || legs.length === 0 || legs.length > MAX_LEGS) return null;
  if (!legs.every(isComboLeg)) return null;
  // Compares by key and not by raw text, so that one market written in two ways still counts once.
  // Two legs with the same key leave the set smaller than the list, and the draft is refused.
  const markets = new Set(legs.map(({ conditionId }) => comboIdKey(conditionId)));
  return markets.size === legs.length ? (draft as AskNuvraComboDraft) : null;
}

/** One that can be opened as it is. */
export function getReadyAskNuvraComboDraft(draft: AssistantActionDraftArtifact): AskNuvraComboDraft | null {
  const combo = getAskNuvraComboDraft(draft);
  return combo?.payload.readiness === 'ready' && combo.payload.comboLegs.length >= 2 ? combo : null;
}

export function getAskNuvraComboSelections(draft: AssistantActionDraftArtifact): AssistantComboSelection[] {
  if (draft.action !== 'review_combo') return [];
  const { comboSelections: selections } = draft.payload;
  // An empty list of selections passes this test and is returned as it is, meaning that nothing is
  // selected. The legs stand in when the selections are absent, too many or malformed.
  if (selections && selections.length <= MAX_LEGS && selections.every(isComboSelection)) return selections;
  const legs = getAskNuvraComboDraft(draft)?.payload.comboLegs ?? [];
  return legs.map(({ unifiedMarketId, outcomeIndex, outcomeLabel, marketTitle }) => ({
    unifiedMarketId,
    outcomeIndex,
    outcomeLabel,
    marketTitle,
  }));
}

/**
 * All fields are optional, so a checked leg and a bare selection without a side both fit.
 */
type Outcome = Partial<Pick<AssistantComboLeg, 'comboSide'>> & {
  outcomeLabel?: string | null;
  marketTitle?: string | null;
};

/** Names an outcome where its market is not named beside it: "Lakers win — No", "Over 2.5". */
export function getAssistantComboOutcomeDisplayLabel(outcome: Outcome): string {
  const { name, side } = readComboOutcome(outcome);
  return side ? joinQuestionAndSide(name, side) : name;
}

/** A question and the side that is picked of it, or an outcome that says all by itself. */
export function readComboOutcome({ comboSide, ...outcome }: Outcome): { name: string; side?: string } {
  const label = outcome.outcomeLabel?.trim() ?? '';
  const title = outcome.marketTitle?.trim() ?? '';
  const yes = t('prediction.common.yes', 'Yes');
  const no = t('prediction.common.no', 'No');
  const ownSide = label.toUpperCase();
  // A bare "Yes" or "No" says nothing without its question, so the market title becomes the name.
  // comboSide outranks the label: label "yes" with side NO on "Lakers win" reads "Lakers win —
  // No".
  if (title && (ownSide === 'YES' || ownSide === 'NO')) {
    return { name: title, side: (comboSide ?? ownSide) === 'YES' ? yes : no };
  }
  // Blank texts were trimmed to empty above and count as absent, so the order is label, then
  // title, then the side alone, then a general phrase.
  if (label || title) return { name: label || title };
  if (!comboSide) return { name: t('assistant.combo.selected', 'Selected outcome') };
  return { name: comboSide === 'YES' ? yes : no };
}

/** What a question about the combo is about. */
export function contextsForAssistantComboArtifact(
  draft: AssistantActionDraftArtifact,
): AssistantContextItem[] {
  const legs = getAskNuvraComboDraft(draft)?.payload.comboLegs ?? [];
  return getAskNuvraComboSelections(draft)
    .slice(0, MAX_LEGS)
    .map((selection) => {
      const { unifiedMarketId, outcomeIndex } = selection;
      // Matches on market and outcome together, so a selection of the other outcome does not pick
      // up this leg's token. Without a match the item goes out with no condition or token id.
      const leg = legs.find(
        (one) => one.unifiedMarketId === unifiedMarketId && one.outcomeIndex === outcomeIndex,
      );
      const marketTitle = selection.marketTitle ?? leg?.marketTitle;
      const outcome = getAssistantComboOutcomeDisplayLabel({
        outcomeLabel: selection.outcomeLabel ?? leg?.outcomeLabel,
        marketTitle,
        comboSide: leg?.comboSide,
      });
      // Keeps the title from appearing twice. "Will it rain tomorrow? — Yes" already holds it,
      // whereas "Over 2.5" gets it appended after a dash.
      const isNamed = !marketTitle || outcome.includes(marketTitle);
      return {
        kind: 'market',
        platform: 'polymarket',
        unifiedMarketId,
        outcomeIndex,
        label: isNamed ? outcome : `${outcome} — ${marketTitle}`,
        ...(leg && { conditionId: leg.conditionId, outcomeTokenId: leg.normalOrderTokenId }),
        ...(leg?.slug && { slug: leg.slug }),
      };
    });
}

export const contextsForAssistantComboDraft = contextsForAssistantComboArtifact;

/**
 * Relies on the narrowed type for legs that are already checked and checks nothing again. Null
 * optional fields become undefined, and a missing event title falls back to the market title.
 */
export const comboPickInputsFromAssistantDraft = ({ payload }: AskNuvraComboDraft): ComboPickInput[] =>
  payload.comboLegs.map((leg) => ({
    conditionId: leg.conditionId,
    normalOrderTokenId: leg.normalOrderTokenId,
    comboPositionId: leg.comboPositionId,
    side: leg.comboSide,
    catalogRevision: leg.catalogRevision,
    sourceSurface: 'ask_nuvra',
    display: {
      marketTitle: leg.marketTitle,
      outcomeLabel: getAssistantComboOutcomeDisplayLabel(leg),
      eventTitle: leg.eventTitle ?? leg.marketTitle,
      imageUrl: leg.imageUrl ?? undefined,
      marketSlug: leg.slug ?? undefined,
      indicativePrice: leg.indicativePrice ?? undefined,
    },
  }));

/**
 * Holds the one capturing group of each form below, which is why the amount is read from index 1.
 * Groups added to the forms must stay non-capturing.
 */
const BARE_AMOUNT = String.raw`\$? ?(\d+(?:\.\d+)?|\.\d+) ?(?:\$|usdc?|dollars?)?`;
/**
 * Each form is anchored at both ends, so a question that merely mentions an amount, such as "what
 * does $5 win?", is not taken for a stake.
 */
const STAKES = [
  BARE_AMOUNT,
  `(?:enter|use|put|stake|bet) ${BARE_AMOUNT}(?: (?:here|stake|amount))?`,
  `(?:set|make) (?:the )?(?:stake|amount|it)(?: to)? ${BARE_AMOUNT}`,
].map((form) => new RegExp(`^${form}$`, 'i'));

/** The dollars of a sentence that says nothing but a stake: "$10", "set the stake to 25". */
export function parseComboComposerStake(text: string): string | null {
  // Runs of spaces are collapsed first because the forms allow single spaces only: "Bet  $10"
  // would not match otherwise.
  const sentence = readFigures(text.trim().replace(/\s+/g, ' '));
  for (const form of STAKES) {
    const amount = form.exec(sentence)?.[1];
    if (amount === undefined || !isPositiveDecimal(amount)) continue;
    const [whole = '', ...fraction] = amount.split('.');
    // Drops leading zeros but keeps at least one digit before the point: "007.50" gives "7.50" and
    // ".5" gives "0.5". The amount stays text, so "12.50" keeps its last zero.
    return [whole.replace(/^0+/, '') || '0', ...fraction].join('.');
  }
  return null;
}
