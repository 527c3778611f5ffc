import type {
  AssistantActionDraftArtifact,
  AssistantArtifact,
} from '@/core/predictions/assistant/assistantRecords';
import type { AssistantTradeSelection } from '../trade/tradeComposer';

/** What a card needs to start trades. */
export interface CardTrading {
  /** False: nothing new can be bought from this answer. */
  economicActionsEnabled: boolean;
  /** From where orders have been sent already. Those buttons only ask how the order is doing. */
  pendingOrderSourceIds?: readonly string[];
  /** `sourceId` names the button or draft within its message. */
  onStartTrade(selection: AssistantTradeSelection, sourceId: string): void;
}

export interface CardOpening {
  /** Opens the page of what a card shows, or of one market on it. */
  onOpenArtifact(artifact: AssistantArtifact): void;
}

export interface CardDrafting {
  /** Any step but a trade. */
  onAction(draft: AssistantActionDraftArtifact): void;
  /** Asks the assistant to prepare the draft anew. */
  onRefreshDraft(draft: AssistantActionDraftArtifact): void;
}

export interface ArtifactCardCallbacks extends CardTrading, CardOpening, CardDrafting {
  /** Adds cash at this venue. */
  onDeposit(platform: string): void;
}
