import { formatExactCents } from '@/core/figures';
import type {
  AssistantActionDraftArtifact,
  AssistantDraftPayload,
} from '@/core/predictions/assistant/assistantRecords';
import type { Translate } from '@/ui/language';
import { formatArtifactCents } from '../pieces/artifactFormats';
import type { Metric } from '../pieces/MetricStrip';
import { type DraftState, isComboIdeaArtifact } from './draftState';

const isTrade = ({ action }: AssistantActionDraftArtifact) => action === 'review_prediction_trade';

export function getDraftEyebrow(draft: AssistantActionDraftArtifact, t: Translate): string {
  if (isTrade(draft)) return t('assistant.draft.trade', 'Prepared trade');
  if (isComboIdeaArtifact(draft)) return t('assistant.draft.combo', 'Combo idea');
  return t('assistant.draft.step', 'Next step');
}

export function getDraftButton(draft: AssistantActionDraftArtifact, state: DraftState, t: Translate): string {
  if (state === 'pending') return t('assistant.draft.check', 'Check order');
  if (state === 'refresh') return t('assistant.draft.refresh', 'Refresh draft');
  switch (draft.action) {
    case 'review_prediction_trade':
      return t('assistant.draft.reviewTrade', 'Review trade');
    case 'review_combo':
      return t('assistant.draft.reviewCombo', 'Review Combo');
    case 'review_prediction_funding':
      return t('assistant.portfolio.add', 'Add funds');
    case 'review_claim':
      return t('assistant.position.claim', 'Review claim');
    case 'open_position':
      return t('assistant.draft.positions', 'View positions');
    case 'open_order':
      return t('assistant.draft.orders', 'View orders');
    default:
      return t('assistant.draft.market', 'View market');
  }
}

/** Why the button does not start what the card says. */
export function getDraftNote(state: DraftState, t: Translate): string | null {
  switch (state) {
    case 'pending':
      return t('assistant.draft.pending', 'An order was submitted from this draft.');
    case 'blocked':
      return t('assistant.draft.blocked', 'Only the newest finished answer can start this.');
    case 'refresh':
      return t('assistant.draft.outdated', 'Ask Nuvra has to prepare this again before you can review it.');
    case 'open':
      return t('assistant.card.openBelow', 'Transaction workspace open below');
    case 'ready':
      return null;
  }
}

/** What has been settled so far. The review asks for the rest. */
export function getDraftMetrics(draft: AssistantActionDraftArtifact, t: Translate): Metric[] {
  const { payload } = draft;
  if (isComboIdeaArtifact(draft)) {
    return payload.amount
      ? [{ label: t('assistant.draft.stake', 'Stake'), value: `$${payload.amount}` }]
      : [];
  }
  if (!isTrade(draft)) return [];
  return [
    { label: t('assistant.draft.amount', 'Amount'), value: writeAmount(payload, t) },
    { label: t('assistant.draft.order', 'Order'), value: writeOrder(payload, t) },
    {
      label: t('assistant.draft.price', 'Price'),
      value: formatArtifactCents(payload.indicativePrice),
    },
  ];
}

const notSet = (t: Translate) => t('assistant.draft.open', 'Not set');

function writeAmount({ amount, sizeUnit }: AssistantDraftPayload, t: Translate): string {
  if (!amount) return notSet(t);
  if (sizeUnit === 'VALUE') return `$${amount}`;
  return sizeUnit === 'SHARES'
    ? t('assistant.combo.shares', '{{shares}} shares', { shares: amount })
    : amount;
}

function writeOrder({ orderStrategy, limitPrice }: AssistantDraftPayload, t: Translate): string {
  if (orderStrategy === 'MARKET') return t('assistant.draft.now', 'Buy now');
  if (orderStrategy !== 'LIMIT') return notSet(t);
  return limitPrice == null
    ? t('assistant.draft.limit', 'Set a price')
    : t('assistant.draft.at', 'At {{price}}', { price: formatExactCents(limitPrice) });
}
