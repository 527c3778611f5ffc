import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { formatBonusAmount, sayOnItsWay } from './bonusRecords';

interface SurpriseBonusUnclaimedProps {
  amount: number | string;
  onClaim: () => void;
  isClaiming?: boolean;
  /** Why it could not be claimed just now. */
  failure?: string;
  onLayout?: () => void;
}

/** What the spin has won, to be claimed. */
export function SurpriseBonusUnclaimed({
  amount,
  onClaim,
  isClaiming = false,
  failure,
  onLayout,
}: SurpriseBonusUnclaimedProps) {
  const { t } = useTranslation();
  return (
    <View onLayout={onLayout} style={styles.card} testID="surprise-bonus.unclaimed">
      <Text variant="h2" fontWeight="bold" style={[styles.amount, tabularFigures]}>
        {`$${formatBonusAmount(amount)}`}
      </Text>
      <Text variant="caption" color={failure ? 'error' : 'secondary'} align="center" aria-live="polite">
        {failure ?? t('you.surpriseBonus.unclaimedCaption', 'Your bonus is waiting, paid in USDC.')}
      </Text>
      <Button
        leftIcon={{ name: 'gift', family: 'MaterialCommunityIcons' }}
        loading={isClaiming}
        onPress={onClaim}
        style={styles.claim}
        testID="surprise-bonus.claim"
      >
        {t('you.surpriseBonus.claimButton', 'Claim bonus')}
      </Button>
    </View>
  );
}

interface SurpriseBonusClaimedProps {
  amount: number | string;
  /** It is paid a little later. */
  isOnItsWay?: boolean;
}

export function SurpriseBonusClaimed({ amount, isOnItsWay = false }: SurpriseBonusClaimedProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.card} testID="surprise-bonus.claimed">
      <View style={styles.check}>
        <NativeIcon name="checkmark" size={24} color={colors.primary} />
      </View>
      <Text variant="body" fontWeight="semiBold" align="center">
        {t('you.surpriseBonus.claimedTitle', 'Bonus claimed')}
      </Text>
      <Text variant="caption" color="secondary" align="center" aria-live="polite">
        {isOnItsWay
          ? sayOnItsWay(amount, t)
          : t('you.surpriseBonus.claimedCaption', '{{amount}} USDC went to your wallet.', {
              amount: formatBonusAmount(amount),
            })}
      </Text>
      <View style={styles.next}>
        <NativeIcon name="time-outline" size={14} color={colors.secondaryText} />
        <Text variant="caption" color="secondary">
          {t('you.surpriseBonus.nextBonus', 'Come back tomorrow for the next spin')}
        </Text>
      </View>
    </View>
  );
}

export function SurpriseBonusNoBonus() {
  const { t } = useTranslation();
  return (
    <View style={styles.card} testID="surprise-bonus.none">
      <Text variant="body" fontWeight="semiBold" align="center">
        {t('you.surpriseBonus.noBonusTitle', 'No bonus today')}
      </Text>
      <Text variant="caption" color="secondary" align="center" lineHeight={18}>
        {t('you.surpriseBonus.noBonusCaption', 'Bonuses come as a surprise. Spin again tomorrow.')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { alignItems: 'center', gap: theme.spacing.sm },
  amount: { color: theme.colors.tertiaryText },
  claim: {
    marginTop: theme.spacing.sm,
    paddingHorizontal: theme.spacing.xxxl,
    paddingVertical: theme.spacing.md,
    borderRadius: 25,
  },
  check: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.surface2,
  },
  next: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
}));
