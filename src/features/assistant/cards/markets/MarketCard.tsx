import type { AssistantMarketArtifact } from '@/core/predictions/assistant/assistantRecords';
import { type Translate, useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import type { CardTrading } from '../cardCallbacks';
import { formatArtifactSpread, formatArtifactUsd } from '../pieces/artifactFormats';
import { CardFrame } from '../pieces/CardFrame';
import { CardHeader } from '../pieces/CardHeader';
import { MetricStrip } from '../pieces/MetricStrip';
import { OutcomeActions } from './OutcomeActions';

interface MarketCardProps extends CardTrading {
  artifact: AssistantMarketArtifact;
  /** A trade that was started here is open under the message. */
  active: boolean;
  onOpen: () => void;
}

function describeStatus(status: string, t: Translate): string {
  switch (status) {
    case 'open':
      return t('assistant.market.open', 'open market');
    case 'closed':
      return t('assistant.market.closed', 'closed market');
    case 'resolved':
      return t('assistant.market.resolved', 'resolved market');
    default:
      return t('assistant.market.eyebrow', '{{status}} market', { status });
  }
}

export function MarketCard({ artifact, active, onOpen, ...trading }: MarketCardProps) {
  const { t } = useTranslation();
  const { id, title, status, slug, imageUrl, observedAt } = artifact;
  return (
    <CardFrame testID="assistant.card.market">
      <CardHeader
        eyebrow={describeStatus(status, t)}
        title={title}
        imageUrl={imageUrl}
        observedAt={observedAt}
        onOpen={slug ? onOpen : undefined}
      />
      <OutcomeActions market={artifact} sourceId={id} {...trading} />
      <MetricStrip
        metrics={[
          {
            label: t('assistant.market.volume', '24h volume'),
            value: formatArtifactUsd(artifact.volume24h),
          },
          {
            label: t('assistant.market.liquidity', 'Liquidity'),
            value: formatArtifactUsd(artifact.liquidity),
          },
          { label: t('assistant.market.spread', 'Spread'), value: formatArtifactSpread(artifact.spread) },
        ]}
      />
      {active && (
        <Text variant="caption" color="secondary">
          {t('assistant.card.openBelow', 'Transaction workspace open below')}
        </Text>
      )}
    </CardFrame>
  );
}
