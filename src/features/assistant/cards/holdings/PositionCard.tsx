import { sayOutcome } from '@/core/markets/texts/outcomeTexts';
import type { AssistantPositionArtifact } from '@/core/predictions/assistant/assistantRecords';
import { useTranslation } from '@/ui/language';
import { assistantPositionOutcomeLabel, assistantPositionStateLabel } from '../../followUps/followUps';
import type { CardOpening } from '../cardCallbacks';
import { formatArtifactCents, formatArtifactShares } from '../pieces/artifactFormats';
import { CardActionButton, PrivateLabel } from '../pieces/CardControls';
import { CardFrame } from '../pieces/CardFrame';
import { CardHeader } from '../pieces/CardHeader';
import { MetricStrip } from '../pieces/MetricStrip';
import { HoldingFigures } from './HoldingFigures';

interface PositionCardProps extends CardOpening {
  artifact: AssistantPositionArtifact;
}

export function PositionCard({ artifact, onOpenArtifact }: PositionCardProps) {
  const { t } = useTranslation();
  const { title, outcome, shares, imageUrl, observedAt, state, redeemable } = artifact;
  return (
    <CardFrame
      testID="assistant.card.position"
      footer={
        <>
          <CardActionButton
            label={
              redeemable
                ? t('assistant.position.claim', 'Review claim')
                : t('assistant.position.manage', 'Manage position')
            }
            onPress={() => onOpenArtifact(artifact)}
            testID="assistant.position.manage"
          />
          <PrivateLabel />
        </>
      }
    >
      <CardHeader
        eyebrow={t('assistant.position.eyebrow', 'Your position')}
        title={title}
        detail={t('assistant.position.shares', '{{outcome}} · {{shares}} shares', {
          outcome: sayOutcome(assistantPositionOutcomeLabel(outcome), t),
          shares: formatArtifactShares(shares),
        })}
        imageUrl={imageUrl}
        observedAt={observedAt}
        snapshotOnly
      />
      <HoldingFigures currentValue={artifact.currentValue} cashPnl={artifact.cashPnl} />
      <MetricStrip
        metrics={[
          {
            label: t('assistant.position.average', 'Average'),
            value: formatArtifactCents(artifact.averagePrice),
          },
          {
            label: t('assistant.position.current', 'Current'),
            value: formatArtifactCents(artifact.currentPrice),
          },
          {
            label: t('assistant.position.status', 'Status'),
            value: assistantPositionStateLabel(state, redeemable),
          },
        ]}
      />
    </CardFrame>
  );
}
