import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { AssistantOrderArtifact } from '@/core/predictions/assistant/assistantRecords';
import { ProgressBar } from '@/ui/display/ProgressBar';
import { useTranslation } from '@/ui/language';
import { assistantPositionOutcomeLabel } from '../../followUps/followUps';
import type { CardOpening } from '../cardCallbacks';
import { formatArtifactCents, formatArtifactShares } from '../pieces/artifactFormats';
import { CardActionButton, PrivateLabel } from '../pieces/CardControls';
import { CardFrame } from '../pieces/CardFrame';
import { CardHeader } from '../pieces/CardHeader';
import { MetricStrip } from '../pieces/MetricStrip';

interface OrderCardProps extends CardOpening {
  artifact: AssistantOrderArtifact;
}

export function OrderCard({ artifact, onOpenArtifact }: OrderCardProps) {
  const { t } = useTranslation();
  const { title, side, outcome, status, imageUrl, observedAt, price } = artifact;
  const { matchedShares, originalShares } = artifact;
  const writeShares = (shares: number | null | undefined) =>
    shares == null
      ? t('assistant.card.unknown', 'Unknown')
      : t('assistant.combo.shares', '{{shares}} shares', { shares: formatArtifactShares(shares) });
  return (
    <CardFrame testID="assistant.card.order">
      <CardHeader
        eyebrow={t('assistant.order.eyebrow', 'Your order')}
        title={title}
        detail={`${side} ${sayOutcome(assistantPositionOutcomeLabel(outcome), t)} · ${status}`}
        imageUrl={imageUrl}
        observedAt={observedAt}
      />
      <MetricStrip
        metrics={[
          { label: t('assistant.order.price', 'Price'), value: formatArtifactCents(price) },
          { label: t('assistant.order.matched', 'Matched'), value: writeShares(matchedShares) },
          { label: t('assistant.order.original', 'Original'), value: writeShares(originalShares) },
        ]}
      />
      {originalShares != null && originalShares > 0 && (
        <ProgressBar
          progress={(matchedShares ?? 0) / originalShares}
          accessibilityLabel={t('assistant.order.matched', 'Matched')}
          testID="assistant.order.fill"
        />
      )}
      <CardActionButton
        label={t('assistant.order.manage', 'Manage order')}
        onPress={() => onOpenArtifact(artifact)}
        testID="assistant.order.manage"
      />
      <PrivateLabel />
    </CardFrame>
  );
}
