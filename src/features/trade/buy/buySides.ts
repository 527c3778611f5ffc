import { isYesNoName } from '@/core/markets/outcomes/marketOutcomes';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { t } from '@/ui/language';
import type { PredictionBuyInputActionPayload } from '../predictionBuy';
import { getPredictionSelectedOutcomeLabel } from './review/buyReview';

/**
 * "YES" is the pressed outcome itself and "NO" its opposite. That says nothing about the venue: a pressed "No", or
 * the second team of a pair, is side "YES" here and the market's second outcome there.
 */
export type BuySide = 'YES' | 'NO';

export const otherSide = (side: BuySide): BuySide => (side === 'YES' ? 'NO' : 'YES');

export interface BuySideOption {
  side: BuySide;
  /** Empty when the opener had none. */
  tokenId: string;
  /** The token's place in its market, and the venue's name for that place. Unknown until it has been looked up. */
  outcomeIndex?: number;
  providerSide?: BuySide;
  /** In English, whatever the person speaks: "Lakers · No". */
  outcomeName: string;
  /** The same in the person's language, wherever it stands alone. */
  outcomeLabel: string;
  /** On the switch: "No". */
  label: string;
  /** As the opener knew it. */
  probability: number;
}

type Pressed = Pick<PredictionBuyInputActionPayload, 'outcome' | 'side' | 'tokenId'>;

export function getSideTokenId({ outcome, side: opened, tokenId }: Pressed, side: BuySide): string {
  return (side === opened && tokenId) || (side === 'YES' ? outcome.tokenId : outcome.noTokenId) || '';
}

/** The place in its market of the token that the modal opens on, where the outcome record tells it. */
export function getOpenedOutcomeIndex(pressed: Pressed): number | undefined {
  const { tokenId, noTokenId, outcomeIndex } = pressed.outcome;
  const opened = getSideTokenId(pressed, pressed.side);
  if (outcomeIndex !== 0 && outcomeIndex !== 1) return undefined;
  return opened === tokenId ? outcomeIndex : opened === noTokenId ? 1 - outcomeIndex : undefined;
}

/** Both sides of what was pressed. `openedIndex` is the place of the token that the modal opened on. */
export function getBuySides(
  pressed: Pressed,
  openedIndex: number | undefined,
): Record<BuySide, BuySideOption> {
  const { outcome } = pressed;
  const indexOf = (side: BuySide) =>
    openedIndex === undefined || side === pressed.side ? openedIndex : 1 - openedIndex;
  // The market page opens "No" as the other side of its Yes record, and names that record after what was pressed.
  const isRenamedYes = pressed.side === 'NO' && /^no$/i.test(outcome.label.trim()) && indexOf('YES') !== 1;
  const ownLabel = isRenamedYes ? 'Yes' : outcome.label;
  // One answer among several is bought as its Yes or its No.
  const isAnswer = !isYesNoName(outcome.label) && !outcome.oppositeLabel;

  function describe(side: BuySide): BuySideOption {
    const outcomeIndex = indexOf(side);
    const providerSide = outcomeIndex === undefined ? undefined : outcomeIndex === 0 ? 'YES' : 'NO';
    // The opposite of an answer must never read like the answer, whatever its place: "Owls · Yes" would buy the Elks.
    const word = isAnswer ? side : providerSide;
    const outcomeName = getPredictionSelectedOutcomeLabel({
      outcomeLabel: ownLabel,
      oppositeLabel: outcome.oppositeLabel,
      useOpposite: side === 'NO',
      providerSide: word,
      yesLabel: 'Yes',
      noLabel: 'No',
    });
    const isNamedAlone = !isAnswer || (side === 'YES' && outcomeIndex === 1);
    return {
      side,
      tokenId: getSideTokenId(pressed, side),
      outcomeIndex,
      providerSide,
      outcomeName,
      outcomeLabel: sayOutcome(outcomeName, t),
      label: sayOutcome(isNamedAlone ? outcomeName : (word ?? side), t),
      probability: side === 'YES' ? outcome.probability : 1 - outcome.probability,
    };
  }
  return { YES: describe('YES'), NO: describe('NO') };
}

/** What opens the modal again on either of its sides, with each token under the name that it had. */
export function reopenOn(
  side: BuySide,
  { outcome }: Pressed,
  sides: Record<BuySide, BuySideOption>,
): Pressed {
  const { YES, NO } = sides;
  // A Yes record that goes by "No" is understood only when it is opened on its other side.
  const wasRenamed = isYesNoName(outcome.label) && YES.outcomeName !== outcome.label.trim();
  return {
    outcome: {
      ...outcome,
      ...(wasRenamed && { label: 'Yes' }),
      tokenId: YES.tokenId,
      noTokenId: NO.tokenId,
      outcomeIndex: YES.outcomeIndex ?? outcome.outcomeIndex,
    },
    side,
    tokenId: sides[side].tokenId,
  };
}
