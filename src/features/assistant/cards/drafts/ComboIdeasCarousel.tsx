import type { AssistantActionDraftArtifact } from '@/core/predictions/assistant/assistantRecords';
import { useTranslation } from '@/ui/language';
import type { CardDrafting, CardTrading } from '../cardCallbacks';
import { CardCarousel } from '../pieces/CardCarousel';
import { ActionDraftCard } from './ActionDraftCard';

interface ComboIdeasCarouselProps extends Omit<CardTrading, 'pendingOrderSourceIds'>, CardDrafting {
  artifacts: readonly AssistantActionDraftArtifact[];
  activeTradeSourceId?: string;
}

export function ComboIdeasCarousel({
  artifacts,
  activeTradeSourceId,
  ...callbacks
}: ComboIdeasCarouselProps) {
  const { t } = useTranslation();
  const total = artifacts.length;
  return (
    <CardCarousel
      title={t('assistant.ideas.title', 'Combo ideas')}
      caption={(place) =>
        total > 1
          ? t('assistant.ideas.place', '{{place}} of {{total}} · Swipe to compare', {
              place: place + 1,
              total,
            })
          : t('assistant.ideas.one', 'Ready-made starting point')
      }
      accessibilityLabel={t('assistant.ideas.label', '{{total}} ready-made Combo ideas', { total })}
      items={artifacts}
      oneAtATime
      testID="assistant.ideas"
    >
      {(artifact) => (
        <ActionDraftCard artifact={artifact} active={activeTradeSourceId === artifact.id} {...callbacks} />
      )}
    </CardCarousel>
  );
}
