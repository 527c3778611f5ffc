import { setStringAsync } from 'expo-clipboard';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useMinute } from '@/core/markets/useMinute';
import { Badge, type BadgeVariant } from '@/ui/badge/Badge';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { type DecayStatus, DecayStatusIndicator } from '@/ui/display/DecayStatusIndicator';
import { SkillLevelBadge } from '@/ui/display/SkillLevelBadge';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { WalletPerformance } from '../performance/walletPerformance';
import { CardAddress } from './CardAddress';
import { cardStyles } from './cardStyles';
import { LuxuryMoodAvatar } from './LuxuryMoodAvatar';
import { keepFromCard } from './MetricItem';
import { getConfidenceDotColor } from './walletCard';

interface WalletCardHeaderProps {
  wallet: WalletPerformance;
  truncatedAddress: string;
  activePositionsCount: number;
  latestTradeTimestamp?: number;
  formatTimeAgo: (timestamp: number, now: number) => string;
  /** What a press on the card does, for those who can't see where its edges are. */
  onPress?: () => void;
}

/** Whose card it is, and what the services think of them. */
export function WalletCardHeader({
  wallet,
  truncatedAddress,
  activePositionsCount,
  latestTradeTimestamp,
  formatTimeAgo,
  onPress,
}: WalletCardHeaderProps) {
  const { t } = useTranslation();
  const now = useMinute();
  return (
    <View style={cardStyles.row}>
      <View>
        <LuxuryMoodAvatar label={wallet.label} />
        {activePositionsCount > 0 && <PositionsMark count={activePositionsCount} />}
      </View>
      <View style={styles.identity}>
        <View style={styles.line}>
          <CardAddress address={truncatedAddress} onPress={onPress} />
          <CopyButton address={wallet.walletAddress} />
        </View>
        <View style={styles.line}>
          <Standing wallet={wallet} />
        </View>
      </View>
      {latestTradeTimestamp ? (
        <View style={styles.lastTrade}>
          <Text variant="small" color="secondary">
            {t('trader.card.lastTrade', 'Last Trade')}
          </Text>
          <Text variant="caption" fontWeight="semiBold">
            {formatTimeAgo(latestTradeTimestamp, now)}
          </Text>
        </View>
      ) : null}
    </View>
  );
}

/** How many positions are open, on the corner of a face. */
export function PositionsMark({ count }: { count: number }) {
  const { t } = useTranslation();
  return (
    <View
      accessible
      accessibilityRole="text"
      accessibilityLabel={t('trader.card.openPositions', {
        count,
        defaultValue_one: '{{count}} open position',
        defaultValue_other: '{{count}} open positions',
      })}
      style={styles.mark}
    >
      <Text variant="small" fontWeight="bold" color="onPrimary">
        {count}
      </Text>
    </View>
  );
}

function CopyButton({ address }: { address: string }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="compact"
      role="button"
      aria-label={t('trader.card.copyAddress', 'Copy address')}
      hitSlop={8}
      onPressIn={keepFromCard}
      onPress={(press) => {
        keepFromCard(press);
        haptics.success();
        setStringAsync(address).catch(() => undefined);
      }}
      testID="trader.card.copy"
    >
      <NativeIcon name="copy-outline" size={14} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const VARIANTS: Readonly<Partial<Record<string, BadgeVariant>>> = {
  winner: 'success',
  loser: 'error',
  neutral: 'warning',
};

/** The wallet's scoring, or its plain label where there is none. */
function Standing({ wallet: { bayesian, label = 'insufficient_data' } }: { wallet: WalletPerformance }) {
  const { t } = useTranslation();
  if (!bayesian) {
    const names: Readonly<Partial<Record<string, string>>> = {
      winner: t('trader.label.winner', 'Winner'),
      loser: t('trader.label.loser', 'Loser'),
      neutral: t('trader.label.neutral', 'Neutral'),
      insufficient_data: t('trader.label.unknown', 'N/A'),
    };
    return (
      <Badge
        text={(names[label] ?? label).toUpperCase()}
        size="sm"
        withBorder={false}
        variant={VARIANTS[label] ?? 'neutral'}
      />
    );
  }
  return (
    <>
      {bayesian.skillLevel && <SkillLevelBadge skillLevel={bayesian.skillLevel} />}
      <View
        style={[styles.dot, { backgroundColor: getConfidenceDotColor(bayesian.confidence?.level) }]}
        testID="trader.card.confidence"
      />
      {bayesian.decayStatus !== undefined && (
        <DecayStatusIndicator compact status={bayesian.decayStatus as DecayStatus} />
      )}
    </>
  );
}

const styles = StyleSheet.create((theme) => ({
  identity: { flex: 1, minWidth: 0, gap: theme.spacing.xs },
  line: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  lastTrade: { alignItems: 'flex-end' },
  mark: {
    position: 'absolute',
    right: -4,
    bottom: -4,
    minWidth: 18,
    minHeight: 18,
    paddingHorizontal: 4,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.colors.primary,
  },
  dot: { width: 8, height: 8, borderRadius: 4 },
}));
