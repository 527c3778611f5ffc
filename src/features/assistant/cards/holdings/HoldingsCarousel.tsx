import type {
  AssistantComboPositionArtifact,
  AssistantPositionArtifact,
} from '@/core/predictions/assistant/assistantRecords';
import { useTranslation } from '@/ui/language';
import type { CardOpening } from '../cardCallbacks';
import { CardCarousel } from '../pieces/CardCarousel';
import { ComboPositionCard } from './ComboPositionCard';
import { PositionCard } from './PositionCard';

export type Holding = AssistantPositionArtifact | AssistantComboPositionArtifact;

interface HoldingsCarouselProps extends CardOpening {
  artifacts: readonly Holding[];
}

export function HoldingsCarousel({ artifacts, onOpenArtifact }: HoldingsCarouselProps) {
  const { t } = useTranslation();
  const combos = artifacts.filter(({ kind }) => kind === 'combo_position').length;
  const markets = artifacts.length - combos;
  const counts = [
    markets === 1
      ? t('assistant.holdings.market', '1 market')
      : t('assistant.holdings.markets', '{{markets}} markets', { markets }),
    combos === 1 && t('assistant.holdings.combo', '1 Combo'),
    combos > 1 && t('assistant.holdings.combos', '{{combos}} Combos', { combos }),
  ];
  return (
    <CardCarousel
      title={t('assistant.holdings.title', 'Your holdings')}
      caption={() => counts.filter(Boolean).join(' · ')}
      accessibilityLabel={t('assistant.holdings.label', '{{total}} prediction holdings', {
        total: artifacts.length,
      })}
      items={artifacts}
      testID="assistant.holdings"
    >
      {(artifact) =>
        artifact.kind === 'combo_position' ? (
          <ComboPositionCard artifact={artifact} onOpenArtifact={onOpenArtifact} />
        ) : (
          <PositionCard artifact={artifact} onOpenArtifact={onOpenArtifact} />
        )
      }
    </CardCarousel>
  );
}
