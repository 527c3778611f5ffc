import { formatTenthCents } from '@/core/figures';
import type { AssistantContextItem } from '@/core/predictions/assistant/assistantProtocol';
import type { AssistantArtifact, AssistantDraftPayload } from '@/core/predictions/assistant/assistantRecords';
import { t } from '@/ui/language';
import type { AssistantMessage } from '../conversation/conversationState';
import { contextForAssistantArtifact } from './artifactContext';
import { extractChoiceList } from './choiceList';

export { contextForAssistantArtifact } from './artifactContext';
export { extractChoiceList } from './choiceList';

/** What a question can be about, and what can be asked next. */

/** The assistant takes no more with one question. */
const MAX_CONTEXTS = 8;

const REFERENCE =
  /\b(?:it|its|that|this|these|those|ones?|they|them|theirs?|same|former|latter|first|second|third)\b/i;
const BARE_REQUEST = /^(?:why|how so|explain|more|again|continue|refresh)(?:\s+(?:it|that|them))?[?.!]*$/i;

/** Whether the question can only be understood from the answer before it. */
export const isReferentialAssistantFollowUp = (prompt: string): boolean =>
  REFERENCE.test(prompt) || BARE_REQUEST.test(prompt.trim());

/** What such a question refers to: the cards of the last answer, or else what was asked about before it. */
export function contextsForAssistantReferentialFollowUp(
  prompt: string,
  messages: readonly AssistantMessage[],
): AssistantContextItem[] {
  const answer = messages.at(-1);
  if (!isReferentialAssistantFollowUp(prompt)) return [];
  if (answer?.role !== 'assistant' || answer.status !== 'complete') return [];
  const shown = contextsOf(answer.artifacts);
  if (shown.length > 0) return shown;
  const question = messages.findLast(({ role }) => role === 'user');
  return question?.turnContext?.slice(0, MAX_CONTEXTS) ?? [];
}

const contextsOf = (artifacts: readonly AssistantArtifact[]): AssistantContextItem[] =>
  artifacts.flatMap((artifact) => contextForAssistantArtifact(artifact) ?? []).slice(0, MAX_CONTEXTS);

/** Says to the assistant what had been settled about a draft that it is to prepare anew. */
export function describeAssistantTradeDraftIntent(payload: AssistantDraftPayload): string {
  const { amount, sizeUnit, orderStrategy, limitPrice } = payload;
  const price =
    limitPrice == null ? ' (limit price still unspecified)' : ` at ${formatTenthCents(limitPrice)}`;
  const size =
    sizeUnit === 'VALUE'
      ? ` for $${amount}`
      : sizeUnit === 'SHARES'
        ? ` for ${amount} shares`
        : ` for ${amount} (Value or Shares still unspecified)`;
  const execution =
    orderStrategy === 'MARKET'
      ? ' using Buy now'
      : orderStrategy === 'LIMIT'
        ? ` using Set a price${price}`
        : ' with execution type still unspecified (Buy now or Set a price)';
  return amount ? `${size},${execution}` : execution;
}

export function assistantPositionStateLabel(state: string | null | undefined, redeemable?: boolean | null) {
  if (state === 'CLAIMABLE' || redeemable === true) return t('assistant.position.claimable', 'Claimable');
  if (state === 'RESOLVED') return t('assistant.position.resolved', 'Resolved');
  if (state === 'OPEN') return t('assistant.position.active', 'Active');
  return t('assistant.position.unknown', 'Unknown');
}

export const assistantPositionOutcomeLabel = (outcome: unknown): string =>
  (typeof outcome === 'string' && outcome.trim()) || t('assistant.position.unknown', 'Unknown');

export interface AssistantFollowUp {
  /** Unique among the follow-ups of one answer; also its name in analytics. */
  id: string;
  /** On the button, and the question that is sent. */
  label: string;
  /** One of the options that the answer itself offers, or a next step. */
  presentation: 'choice' | 'suggestion';
  context: AssistantContextItem[];
}

const MAX_SUGGESTIONS = 3;

/** What can be sent with one press after an answer: its own choices, or else questions about its cards. */
export function deriveAskNuvraFollowUps({
  role,
  status,
  text,
  artifacts,
}: AssistantMessage): AssistantFollowUp[] {
  if (role !== 'assistant' || status !== 'complete') return [];
  const choices = extractChoiceList(text);
  if (choices.length > 0) {
    const context = contextsOf(artifacts);
    return choices.map((label, index) => ({
      id: `choice_${index + 1}`,
      label,
      presentation: 'choice',
      context,
    }));
  }
  // One question for each kind of card, about the first of its kind.
  const firsts = artifacts.filter(
    ({ kind }, index) => artifacts.findIndex((other) => other.kind === kind) === index,
  );
  return firsts
    .flatMap((artifact) => {
      const context = artifact.kind === 'comparison' ? contextsOf(artifacts) : contextsOf([artifact]);
      return suggestionsFor(artifact.kind).map(([id, label]) => ({
        id,
        label,
        presentation: 'suggestion' as const,
        context,
      }));
    })
    .slice(0, MAX_SUGGESTIONS);
}

function suggestionsFor(kind: AssistantArtifact['kind']): [id: string, label: string][] {
  switch (kind) {
    case 'market':
      return [
        ['market_rules', t('assistant.next.rules', 'How is this market decided?')],
        ['market_position', t('assistant.next.holding', 'Do I hold this market?')],
      ];
    case 'event':
      return [['event_compare', t('assistant.next.compare', 'Compare these markets')]];
    case 'sports_game':
      return [['game_markets', t('assistant.next.game', 'What can I trade in this game?')]];
    case 'up_down_round':
      return [['round_rules', t('assistant.next.round', 'How is this round decided?')]];
    case 'position':
    case 'combo_position':
      return [[`${kind}_state`, t('assistant.next.position', 'How is this position doing?')]];
    case 'order':
      return [['order_state', t('assistant.next.order', 'Where does this order stand?')]];
    case 'portfolio':
      return [
        ['portfolio_orders', t('assistant.next.orders', 'Show my open orders')],
        ['portfolio_cash', t('assistant.next.cash', 'How much cash can I trade with?')],
      ];
    case 'comparison':
      return [['comparison_rules', t('assistant.next.decided', 'How are these markets decided?')]];
    // The card itself is the next step.
    case 'action_draft':
      return [];
  }
}
