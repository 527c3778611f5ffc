import type { ReactNode } from 'react';
import { View } from 'react-native';
import { TransferOutcome } from '@/features/transfers/kit/TransferOutcome';
import {
  TransferReference,
  TransferTimeline,
  type TransferTimelineEvent,
} from '@/features/transfers/kit/TransferPieces';
import { transferStyles } from '@/features/transfers/kit/transferStyles';
import { Text } from '@/ui/text/Text';
import { amountVariant } from './amountVariant';

interface SendResultViewProps {
  /** "delivered", "failed", or any other word while it is on its way. */
  tone: string;
  title: string;
  subtitle?: string;
  heroLabel: string;
  heroAmount: string;
  heroUnit?: string;
  heroDetail: string;
  events: readonly TransferTimelineEvent[];
  /** What support will ask for. */
  reference?: string | null;
  /** The buttons, at the bottom of the screen. */
  actions: ReactNode;
  testID?: string;
}

/** The last screen of a send: how it went, or how it goes. */
export function SendResultView({
  tone,
  title,
  subtitle,
  heroLabel,
  heroAmount,
  heroUnit,
  heroDetail,
  events,
  reference,
  actions,
  testID = 'send.result',
}: SendResultViewProps) {
  const variant = amountVariant(`${heroAmount} ${heroUnit ?? ''}`);
  return (
    <TransferOutcome
      state={tone === 'delivered' ? 'done' : tone}
      title={title}
      titleVariant="display"
      description={subtitle}
      actions={actions}
      testID={testID}
    >
      <View style={transferStyles.hero}>
        <Text variant="bodySmall" color="secondary" align="center">
          {heroLabel}
        </Text>
        <Text variant={variant} align="center" numberOfLines={1} adjustsFontSizeToFit>
          {heroAmount}
          {heroUnit ? (
            <Text variant={variant} fontWeight="regular">
              {` ${heroUnit}`}
            </Text>
          ) : null}
        </Text>
        <Text variant="bodySmall" color="secondary" align="center">
          {heroDetail}
        </Text>
      </View>
      <TransferTimeline events={events} testID={`${testID}-timeline`} />
      <TransferReference id={reference} />
    </TransferOutcome>
  );
}
