import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { trackCta } from '@/core/analytics';
import { useMinute } from '@/core/markets/useMinute';
import { useSimpleNavigationGuard } from '@/frame/navigationGuard';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { type Translate, useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { CashbackArtwork } from './CashbackArtwork';
import { formatCashbackAmount, shouldShowCashbackEntry, type TraderCashbackOffer } from './cashbackOffer';
import { useTraderCashback } from './useTraderCashback';

/** Leads from the season hub to the person's cashback, while there is one to see. */
export function TraderCashbackEntryCard() {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { push } = useSimpleNavigationGuard();
  const { offer } = useTraderCashback();
  const now = useMinute();
  if (!offer || !shouldShowCashbackEntry(offer, now)) return null;

  const label = labelOf(offer, t);
  const amount = formatCashbackAmount(offer.amountUsd);
  const open = () => {
    void trackCta('rewards', 'trader_cashback_opened', { location: 'season_hub', state: offer.state });
    push('/cashback');
  };
  return (
    <MotionPressable
      feedback="card"
      onPress={open}
      accessibilityRole="button"
      accessibilityLabel={`${label}, ${amount}`}
      style={styles.card}
      testID="trader-cashback.entry"
    >
      <View style={styles.artwork}>
        <CashbackArtwork size={48} />
      </View>
      <View style={styles.copy}>
        <View style={styles.label}>
          <View style={styles.dot} />
          <Text variant="small" fontWeight="bold" transform="uppercase" style={styles.labelText}>
            {label}
          </Text>
        </View>
        <Text variant="h2" fontWeight="bold" style={tabularFigures}>
          {`${amount} USDC`}
        </Text>
        <Text variant="caption" color="secondary" numberOfLines={2}>
          {offer.state === 'claimed'
            ? t('cashback.entry.sent', 'Sent to your wallet')
            : t('cashback.entry.reserved', 'Reserved for your account')}
        </Text>
      </View>
      <View style={styles.chevron}>
        <NativeIcon name="chevron-forward" sf="chevron.right" size={16} color={colors.primary} />
      </View>
    </MotionPressable>
  );
}

function labelOf({ state }: TraderCashbackOffer, t: Translate): string {
  if (state === 'claimed') return t('cashback.entry.claimed', 'Cashback claimed');
  if (state === 'processing') return t('cashback.entry.processing', 'Cashback on the way');
  return t('cashback.entry.offered', 'Private trader reward');
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    backgroundColor: theme.semanticColors.surface.group,
  },
  artwork: {
    width: 72,
    height: 72,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.lg,
    borderCurve: 'continuous',
    backgroundColor: theme.colors.brandCanvas,
  },
  copy: { flex: 1, minWidth: 0, gap: 2 },
  label: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  dot: { width: 6, height: 6, borderRadius: theme.radius.full, backgroundColor: theme.colors.primary },
  labelText: { flexShrink: 1, color: theme.colors.primary },
  chevron: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primarySoft,
  },
}));
