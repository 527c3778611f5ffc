import type { AssistantContextItem } from '@/core/predictions/assistant/assistantProtocol';
import type { AssistantMessage } from '../conversation/conversationState';
import {
  type AskNuvraComboDraft,
  contextsForAssistantComboDraft,
  parseComboComposerStake,
} from '../followUps/comboDrafts';
import { type AssistantTradeSelection, applyTradeComposerInput } from '../trade/tradeComposer';

/** Where on the conversation something was opened. Cards keep their ids from answer to answer. */
interface ActionSource {
  sourceId: string;
  sourceMessageId: string;
}

/** The one purchase that is open below the conversation. */
export type AssistantInlineAction = ActionSource &
  (
    | { kind: 'trade'; selection: AssistantTradeSelection }
    | {
        kind: 'combo';
        draft: AskNuvraComboDraft;
        contexts: AssistantContextItem[];
        /** A stake that was typed in the composer. Each has a higher revision than the one before. */
        stakeRequest?: { value: string; revision: number };
      }
  );

export const keyOfAction = ({ kind, sourceMessageId, sourceId }: AssistantInlineAction): string =>
  `${kind} ${sourceMessageId} ${sourceId}`;

/**
 * The answer whose cards may start a purchase: prices and figures of earlier ones are old. An answer that was stopped or
 * has failed brought no newer ones.
 */
export const findStartingAnswer = (messages: readonly AssistantMessage[]): AssistantMessage | undefined =>
  messages.findLast(({ role, status }) => role === 'assistant' && status === 'complete');

/** The action with what the text says about it; null when the text is a question for the assistant. */
export function answerInlineAction(
  action: AssistantInlineAction,
  text: string,
): AssistantInlineAction | null {
  if (action.kind === 'trade') {
    const selection = applyTradeComposerInput(action.selection, text);
    return selection && { ...action, selection };
  }
  const value = parseComboComposerStake(text);
  const revision = (action.stakeRequest?.revision ?? 0) + 1;
  return value === null ? null : { ...action, stakeRequest: { value, revision } };
}

/** What a question is about that is asked while the action is open. */
export function contextsOfInlineAction(action: AssistantInlineAction): AssistantContextItem[] {
  if (action.kind === 'combo') {
    return action.contexts.length > 0 ? action.contexts : contextsForAssistantComboDraft(action.draft);
  }
  const { platform, unifiedMarketId, conditionId, initialSide, title, ...selection } = action.selection;
  const outcomeTokenId = initialSide === 'YES' ? selection.yesTokenId : selection.noTokenId;
  const label = `${initialSide} — ${title}`;
  return [{ kind: 'market', platform, unifiedMarketId, conditionId, outcomeTokenId, label }];
}
