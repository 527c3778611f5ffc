import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { AssistantMessage } from '../conversation/conversationState';
import type { useAskNuvraConversation } from '../conversation/useAskNuvraConversation';
import { AssistantInlineCombo } from '../trade/AssistantInlineCombo';
import { AssistantInlineTrade } from '../trade/AssistantInlineTrade';
import { findPendingOrder } from '../trade/pendingOrder';
import type { AssistantInlineAction } from './inlineAction';
import { openOwnPositions } from './openArtifact';
import type { useInlineAction } from './useInlineAction';

interface InlineActionCardProps {
  action: AssistantInlineAction;
  actions: Pick<ReturnType<typeof useInlineAction>, 'close' | 'changeSelection' | 'refreshDraft'>;
  messages: readonly AssistantMessage[];
  orders: Pick<ReturnType<typeof useAskNuvraConversation>, 'markPendingOrder' | 'clearPendingOrder'>;
  onAddPick: () => void;
}

/** The purchase that was opened from an answer. */
export function InlineActionCard({ action, actions, messages, orders, onAddPick }: InlineActionCardProps) {
  const { sourceId, sourceMessageId } = action;
  if (action.kind === 'combo') {
    return (
      <AssistantInlineCombo
        draft={action.draft}
        stakeRequest={action.stakeRequest}
        onClose={actions.close}
        onSetup={() => void presentSheet(SHEET_IDS.TRADING_SETUP, { platforms: ['polymarket'] })}
        onViewPositions={openOwnPositions}
        onRecoverDraft={() => actions.refreshDraft(action.draft)}
        onAddPick={onAddPick}
      />
    );
  }
  const source = messages.find(({ id }) => id === sourceMessageId);
  return (
    <AssistantInlineTrade
      selection={action.selection}
      pendingOrder={findPendingOrder(source?.pendingOrders, sourceId)}
      onSelectionChange={actions.changeSelection}
      onSubmissionPending={(order) => orders.markPendingOrder(sourceMessageId, sourceId, order)}
      onSubmissionSettled={orders.clearPendingOrder}
      onClose={actions.close}
    />
  );
}
