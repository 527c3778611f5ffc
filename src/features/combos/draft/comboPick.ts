/** One outcome that a person has picked for their combo. */
export interface ComboDraftPick {
  conditionId: string;
  /** The outcome's token in an order of its own. */
  normalOrderTokenId: string;
  comboPositionId: string;
  side: 'YES' | 'NO';
  /** The catalogue of combos in which the market was found eligible. */
  catalogRevision: string;
  display: {
    marketTitle: string;
    outcomeLabel: string;
    eventTitle?: string;
    imageUrl?: string;
    marketSlug?: string;
    gameId?: string;
    /** Between 0 and 1. */
    indicativePrice?: number;
  };
  /** The screen it comes from: "sport", "ask_nuvra", … */
  sourceSurface: string;
  /** "eligible", "removed" or another state that the backend gave; "unknown" when it could not be asked. */
  availability: string;
  /** Why it is not eligible, for people. */
  availabilityMessage: string | null;
  addedAt: number;
  updatedAt: number;
}

export type ComboPickInput = Omit<
  ComboDraftPick,
  'availability' | 'availabilityMessage' | 'addedAt' | 'updatedAt'
>;

/** Ids that differ only in case or in blanks around them name the same thing. */
export const sameComboId = (one: string, other: string): boolean => comboIdKey(one) === comboIdKey(other);
export const comboIdKey = (id: string): string => id.trim().toLowerCase();

/** "Lakers win — No", for a pick that stands without its market. */
export const joinQuestionAndSide = (question: string, side: string): string => `${question} — ${side}`;

/** The question of a pick that is named so. Its side stands at the very end, which is cut off: show it by itself. */
export const readPickQuestion = ({ marketTitle, outcomeLabel }: ComboDraftPick['display']) =>
  outcomeLabel.startsWith(joinQuestionAndSide(marketTitle, '')) ? marketTitle : undefined;

/** Throws when the input lacks one of the ids or texts that a combo cannot do without. */
export function createComboDraftPick(input: ComboPickInput, addedAt = Date.now()): ComboDraftPick {
  const { display } = input;
  return {
    ...input,
    conditionId: needText(input.conditionId),
    normalOrderTokenId: needText(input.normalOrderTokenId),
    comboPositionId: needText(input.comboPositionId),
    catalogRevision: needText(input.catalogRevision),
    display: {
      ...display,
      marketTitle: needText(display?.marketTitle),
      outcomeLabel: needText(display?.outcomeLabel),
    },
    availability: 'eligible',
    availabilityMessage: null,
    addedAt,
    updatedAt: addedAt,
  };
}

/** The callers' types promise a text, but what they pass on comes from outside. */
function needText(value: string | null | undefined): string {
  const text = value?.trim();
  if (!text) throw new Error('A Combo pick is missing an eligibility identifier.');
  return text;
}

/** Names the account that a draft belongs to. */
export function getComboDraftScope(
  userId: string | number | null | undefined,
  proxyAddress: string | null | undefined,
): string | null {
  const [id, address] = [String(userId ?? '').trim(), proxyAddress?.trim().toLowerCase()];
  return id && address ? `user:${id}:polymarket:${address}` : null;
}

/** The same for the same picks in the same order. */
export const comboSelectionKey = (
  picks: readonly Pick<ComboDraftPick, 'conditionId' | 'comboPositionId'>[],
): string =>
  picks
    .map(({ conditionId, comboPositionId }) => `${comboIdKey(conditionId)}:${comboIdKey(comboPositionId)}`)
    .join('|');
