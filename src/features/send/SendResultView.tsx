import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { TransferTimeline, type TransferTimelineEvent } from '@/features/transfers/kit/TransferPieces';
import { transferStyles } from '@/features/transfers/kit/transferStyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import { amountVariant } from './amountVariant';

export interface SendResultViewProps {
  /** "delivered", "failed", or any other word while it is on its way. */
  tone: string;
  title: string;
  subtitle?: string;
  heroLabel: string;
  heroAmount: string;
  heroUnit?: string;
  heroDetail: string;
  events: readonly TransferTimelineEvent[];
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
  actions,
  testID = 'send.result',
}: SendResultViewProps) {
  const { colors } = useUnistyles().theme;
  const marks = new Map([
    ['delivered', { icon: 'checkmark', color: colors.success }],
    ['failed', { icon: 'alert-circle-outline', color: colors.error }],
  ]);
  const variant = amountVariant(`${heroAmount} ${heroUnit ?? ''}`);
  const { icon, color } = marks.get(tone) ?? { icon: 'time-outline', color: colors.typography };
  return (
    <ScrollView
      testID={testID}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={transferStyles.statusContent}
    >
      <View style={transferStyles.statusIcon}>
        <NativeIcon name={icon} size={28} color={color} />
      </View>
      <View aria-live="polite">
        <Text variant="display" accessibilityRole="header">
          {title}
        </Text>
        {subtitle ? (
          <Text variant="bodySmall" color="secondary" style={transferStyles.description}>
            {subtitle}
          </Text>
        ) : null}
      </View>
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
      <View style={transferStyles.statusActions}>{actions}</View>
    </ScrollView>
  );
}
