import type { AssistantArtifact } from '@/core/predictions/assistant/assistantRecords';
import type { ArtifactCardCallbacks } from './cardCallbacks';
import { ActionDraftCard } from './drafts/ActionDraftCard';
import { ComboPositionCard } from './holdings/ComboPositionCard';
import { OrderCard } from './holdings/OrderCard';
import { PortfolioCard } from './holdings/PortfolioCard';
import { PositionCard } from './holdings/PositionCard';
import { ComparisonCard } from './markets/ComparisonCard';
import { EventCard } from './markets/EventCard';
import { MarketCard } from './markets/MarketCard';
import { SportsGameCard } from './markets/SportsGameCard';
import { UpDownCard } from './markets/UpDownCard';

interface ArtifactCardProps extends ArtifactCardCallbacks {
  artifact: AssistantArtifact;
  /** The message's cards. */
  allArtifacts: readonly AssistantArtifact[];
  /** From where the trade or Combo was started that is open under the message. */
  activeTradeSourceId?: string;
}

/** The card for this kind of result. */
export function ArtifactCard({
  artifact,
  allArtifacts,
  activeTradeSourceId,
  onAction,
  onDeposit,
  onRefreshDraft,
  ...card
}: ArtifactCardProps) {
  const { onOpenArtifact, ...trading } = card;
  switch (artifact.kind) {
    case 'market': {
      const { id } = artifact;
      const isActive = activeTradeSourceId === id || activeTradeSourceId?.startsWith(`${id}:outcome:`);
      return (
        <MarketCard
          artifact={artifact}
          active={isActive === true}
          onOpen={() => onOpenArtifact(artifact)}
          {...trading}
        />
      );
    }
    case 'event':
      return <EventCard artifact={artifact} {...card} />;
    case 'sports_game':
      return <SportsGameCard artifact={artifact} {...card} />;
    case 'up_down_round':
      return <UpDownCard artifact={artifact} onOpenArtifact={onOpenArtifact} />;
    case 'position':
      return <PositionCard artifact={artifact} onOpenArtifact={onOpenArtifact} />;
    case 'combo_position':
      return <ComboPositionCard artifact={artifact} onOpenArtifact={onOpenArtifact} />;
    case 'order':
      return <OrderCard artifact={artifact} onOpenArtifact={onOpenArtifact} />;
    case 'portfolio':
      return <PortfolioCard artifact={artifact} onDeposit={onDeposit} onOpenArtifact={onOpenArtifact} />;
    case 'comparison':
      return <ComparisonCard artifact={artifact} allArtifacts={allArtifacts} />;
    case 'action_draft':
      return (
        <ActionDraftCard
          artifact={artifact}
          active={activeTradeSourceId === artifact.id}
          onAction={onAction}
          onRefreshDraft={onRefreshDraft}
          {...trading}
        />
      );
    // A conversation may have been saved by a newer version of the app.
    default:
      return null;
  }
}
