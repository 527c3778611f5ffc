import { toasts } from '@/core/toasts';
import { translate } from '@/core/translate';
import { getLinkedAccountDisplayLabel } from '../linkedAccountStatus';
import { MANAGED_ACCOUNT_ID, useLinkedPredictionAccountStore } from '../linkedAccountStore';
import type { MoveTerms } from './openMoves';
import {
  formatPredictionTransferAmount,
  getPredictionTransferResultPresentation,
  type TransferResultPresentation,
} from './transferRules';

function labelOf(accountId: string): string {
  if (accountId === MANAGED_ACCOUNT_ID) return translate('accounts.managed', 'Nuvra account');
  return getLinkedAccountDisplayLabel(
    { accountId },
    useLinkedPredictionAccountStore.getState().accounts,
    translate,
  );
}

/** "Polymarket account 1 → Nuvra account" */
export const nameMoveRoute = ({ sourceId, destinationId }: MoveTerms): string =>
  translate('relay.status.route', '{{from}} → {{to}}', {
    from: labelOf(sourceId),
    to: labelOf(destinationId),
  });

/** The same with the amount before it: "$5.00 · …" */
export const nameMove = (move: MoveTerms): string =>
  `$${formatPredictionTransferAmount(move.amountRaw)} · ${nameMoveRoute(move)}`;

/** "not made" is no word of the backend's: nothing ever came to it. */
export function presentMove(
  { sourceId, destinationId, amountRaw }: MoveTerms,
  status: string,
): Pick<TransferResultPresentation, 'title' | 'body' | 'tone'> {
  if (status === 'not made') {
    return { title: translate('relay.notSent', 'Nothing was sent'), body: '', tone: 'error' };
  }
  const labels = { sourceLabel: labelOf(sourceId), destinationLabel: labelOf(destinationId) };
  return getPredictionTransferResultPresentation({ status, amountRaw, ...labels }, translate);
}

const TOASTS = {
  success: toasts.success,
  error: toasts.error,
  attention: toasts.info,
  processing: toasts.info,
};

/** For somebody who has closed its sheet, perhaps long ago. */
export function tellOfMove(move: MoveTerms, status: string): void {
  const { title, body, tone } = presentMove(move, status);
  TOASTS[tone](title, { description: tone === 'success' ? body : nameMove(move) });
}
