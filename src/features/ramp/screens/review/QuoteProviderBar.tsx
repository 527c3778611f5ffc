import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { getRampProviderLabel } from '../../catalog/rampMethods';
import type { RampProviderConfig, RampProviderId } from '../../catalog/rampTypes';
import { RampProviderLogo } from '../RampProviderLogo';
import { hasProviderMark, MoonPayMark } from '../RampProviderMark';

interface QuoteProviderBarProps {
  provider: RampProviderId;
  providerConfig?: RampProviderConfig;
  /** For which the offer holds. */
  secondsLeft: number;
  isRefreshing: boolean;
  onRefresh: () => void;
}

/** Whose offer it is, and how long it holds. */
export function QuoteProviderBar({
  provider,
  providerConfig,
  secondsLeft,
  isRefreshing,
  onRefresh,
}: QuoteProviderBarProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const time = `${Math.floor(secondsLeft / 60)}:${String(secondsLeft % 60).padStart(2, '0')}`;
  return (
    <View style={styles.bar}>
      {provider === 'moonpay' ? (
        // The name beside it is read aloud.
        <View aria-hidden>
          <MoonPayMark />
        </View>
      ) : (
        (providerConfig?.branding?.logoUrl || hasProviderMark(provider)) && (
          <RampProviderLogo provider={provider} config={providerConfig} />
        )
      )}
      <Text variant="body" fontWeight="semiBold" style={styles.name}>
        {getRampProviderLabel(provider)}
      </Text>
      <MotionPressable
        accessibilityRole="button"
        accessibilityLabel={t('ramp.review.refresh', 'Refresh the offer')}
        disabled={isRefreshing}
        onPress={onRefresh}
        hitSlop={4}
        style={styles.refresh}
        testID="ramp.review.refresh"
      >
        {isRefreshing ? (
          <ActivityIndicator size="small" color={colors.secondaryText} />
        ) : (
          <NativeIcon name="refresh" size={responsiveSize(16)} color={colors.secondaryText} />
        )}
        <Text variant="caption" color="secondary" style={tabularFigures}>
          {secondsLeft > 0 ? time : t('ramp.review.over', 'Expired')}
        </Text>
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  bar: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  name: { flex: 1 },
  refresh: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.xs,
    minHeight: responsiveSize(40),
    paddingHorizontal: theme.spacing.md,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
}));
