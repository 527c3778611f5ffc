import { resolveComboOutcomeIdentity } from '@/core/markets/outcomes/comboOutcomes';
import { isYesNoName, type ParsedOutcome } from '@/core/markets/outcomes/marketOutcomes';
import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import { t } from '@/ui/language';
import { type ComboDraftPick, type ComboPickInput, readPickQuestion } from '../draft/comboPick';
import { readComboQuestion } from '../review/comboShareLegs';
import { toWholeCents } from '../review/comboTexts';
import type { ComboTicketLeg } from '../ticket/ComboTicketRow';

/** The buy modal either buys its outcome or adds it to the combo. */
export type ComboSheetMode = 'buy' | 'combo';

export const getInitialComboSheetMode = (pickCount: number): ComboSheetMode =>
  pickCount > 0 ? 'combo' : 'buy';

export function getComboModeSwitchLabel(pickCount: number): string {
  const name = t('combo.mode.combo', 'Combo');
  return pickCount > 0 ? `${name} · ${pickCount}` : `+ ${name}`;
}

interface ComboStateCard {
  message: string;
  buttonLabel: string;
  /** The picks stay in view above the card. */
  keepsPreview: boolean;
}

/** Why the outcome cannot simply be added, and what to do about it. */
export function getComboModeStateCard({
  state,
  existingOutcome,
  thisOutcome,
  maxLegCount,
}: {
  state: string;
  existingOutcome?: string;
  thisOutcome: string;
  maxLegCount?: number | null;
}): ComboStateCard | null {
  const viewTicket = t('combo.mode.viewTicket', 'View ticket');
  switch (state) {
    case 'sign-in':
      return {
        message: t('combo.mode.signIn', 'Sign in to build combos.'),
        buttonLabel: t('combo.mode.signInAction', 'Sign in'),
        keepsPreview: false,
      };
    case 'setup':
      return {
        message: t('combo.mode.setup', 'Set up Polymarket trading to use combos.'),
        buttonLabel: t('combo.mode.setupAction', 'Set up trading'),
        keepsPreview: false,
      };
    case 'replace':
      return {
        message: existingOutcome
          ? t('combo.mode.replace', 'You already picked {{outcome}} for this event.', {
              outcome: sayOutcome(existingOutcome, t),
            })
          : t('combo.mode.replaceOther', 'You already picked another outcome for this event.'),
        buttonLabel: t('combo.mode.replaceAction', 'Replace with {{outcome}}', {
          outcome: sayOutcome(thisOutcome, t),
        }),
        keepsPreview: true,
      };
    case 'added':
      return {
        message: t('combo.mode.added', 'This pick is already in your combo.'),
        buttonLabel: viewTicket,
        keepsPreview: false,
      };
    case 'full':
      return {
        message: maxLegCount
          ? t('combo.mode.fullAt', 'Your combo has the maximum {{count}} legs.', { count: maxLegCount })
          : t('combo.mode.full', 'Your combo is full.'),
        buttonLabel: t('combo.mode.reviewTicket', 'Review ticket'),
        keepsPreview: false,
      };
    case 'pending':
      return {
        message: t('combo.mode.pending', 'A combo is already being placed.'),
        buttonLabel: viewTicket,
        keepsPreview: false,
      };
    default:
      return null;
  }
}

export function toPreviewLeg(
  { comboPositionId, side, display }: Pick<ComboDraftPick, 'comboPositionId' | 'side' | 'display'>,
  removePick?: (comboPositionId: string) => void,
): ComboTicketLeg {
  const cents = toWholeCents(display.indicativePrice);
  const question = readPickQuestion(display);
  return {
    key: comboPositionId,
    outcome: question ?? sayOutcome(display.outcomeLabel, t),
    sideLabel: question && sayOutcome(side, t).toUpperCase(),
    event: display.eventTitle || display.marketTitle,
    price: cents === null ? '—' : `${cents}¢`,
    imageUrl: display.imageUrl,
    onRemove: removePick && (() => removePick(comboPositionId)),
  };
}

export interface ComboCandidate {
  /** As it was pressed, with what combos know of it and of its opposite. */
  outcome: ParsedOutcome;
  conditionId?: string;
  /** The token that the person has chosen by now, of the outcome or of its opposite. */
  tokenId: string;
  outcomeLabel: string;
  price?: number;
  eventTitle: string;
  /** The question, where it is not the event's title. */
  marketTitle?: string;
  imageUrl?: string;
  /** The screen it was pressed on, and the item there. */
  sourceSurface?: string;
  sourceId?: string;
}

/** Screens whose items are events with a page of their own. */
const EVENT_SURFACES = ['detail', 'predict', 'watchlist'];

/** The chosen side as a pick; nothing when combos don't take it. */
export function toComboPickInput(candidate: ComboCandidate): ComboPickInput | undefined {
  const { outcome, tokenId, outcomeLabel, eventTitle, sourceSurface = 'predict', sourceId } = candidate;
  const { marketTitle = eventTitle } = candidate;
  const conditionId = candidate.conditionId || outcome.conditionId;
  // By the token, so that the pick is always the side that would be bought.
  const chosen =
    tokenId === outcome.tokenId
      ? resolveComboOutcomeIdentity(outcome)
      : tokenId === outcome.noTokenId
        ? resolveComboOutcomeIdentity(outcome, true)
        : null;
  if (!conditionId || !tokenId || !chosen || !outcome.comboCatalogRevision) return undefined;
  return {
    conditionId,
    normalOrderTokenId: tokenId,
    comboPositionId: chosen.positionId,
    side: chosen.side,
    catalogRevision: outcome.comboCatalogRevision,
    display: {
      marketTitle,
      outcomeLabel:
        (isYesNoName(outcomeLabel) && readComboQuestion(marketTitle, chosen.side)) || outcomeLabel,
      eventTitle,
      imageUrl: candidate.imageUrl,
      marketSlug: EVENT_SURFACES.includes(sourceSurface) ? sourceId : undefined,
      gameId: sourceSurface === 'sports' ? sourceId : undefined,
      indicativePrice: candidate.price,
    },
    sourceSurface,
  };
}
