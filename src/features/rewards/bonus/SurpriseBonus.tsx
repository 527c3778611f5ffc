import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { Card } from '@/ui/display/Card';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { surpriseBonusesQueryKey } from './bonusQueries';
import { isOnItsWay } from './bonusRecords';
import { SurpriseBonusHeader } from './SurpriseBonusHeader';
import { SurpriseBonusClaimed, SurpriseBonusNoBonus, SurpriseBonusUnclaimed } from './SurpriseBonusResults';
import { SurpriseBonusWheel } from './SurpriseBonusWheel';
import { useSurpriseBonus } from './useSurpriseBonus';

interface SurpriseBonusProps {
  /** What can be claimed stands at the end, below the wheel. */
  onClaimLayout?: () => void;
}

/** The wheel, and after the spin what it has brought. */
export function SurpriseBonus({ onClaimLayout }: SurpriseBonusProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const bonus = useSurpriseBonus();
  const { hasActiveBonus, hasCompletedSpin, countdownLabel } = bonus;
  useFreshReads([surpriseBonusesQueryKey], useIsScreenShown());
  return (
    <Card variant="glass" style={styles.card}>
      <SurpriseBonusHeader
        hasBonus={hasActiveBonus}
        timeUntilExpiry={hasActiveBonus ? bonus.timeUntilExpiry : undefined}
      />
      {bonus.isInitialLoading || bonus.isSpinStateLoading ? (
        <View style={styles.loading} testID="surprise-bonus.loading">
          {bonus.hasFailedToLoad ? (
            <RetryNotice
              message={t('you.surpriseBonus.loadFailed', 'Your bonus didn’t load. We keep trying.')}
              onRetry={bonus.loadAgain}
            />
          ) : (
            <>
              <ActivityIndicator color={colors.primary} />
              <Text variant="caption" color="secondary" align="center">
                {t('you.surpriseBonus.loading', 'Loading your bonus…')}
              </Text>
            </>
          )}
        </View>
      ) : (
        <View style={styles.content}>
          <SurpriseBonusWheel
            outcome={bonus.wheelOutcome}
            disabled={bonus.wheelDisabled}
            hasCompletedSpin={hasCompletedSpin}
            onSpinStart={bonus.handleSpinStart}
            onResultRevealed={bonus.handleSpinCompleted}
          />
          {hasCompletedSpin && countdownLabel !== '' && (
            <Text variant="caption" color="secondary" align="center" style={tabularFigures}>
              {t('you.surpriseBonus.nextSpin', 'Next spin in {{countdown}}', { countdown: countdownLabel })}
            </Text>
          )}
          {hasCompletedSpin && <Result bonus={bonus} onClaimLayout={onClaimLayout} />}
        </View>
      )}
    </Card>
  );
}

function Result({
  bonus,
  onClaimLayout,
}: SurpriseBonusProps & { bonus: ReturnType<typeof useSurpriseBonus> }) {
  const { hasActiveBonus, pendingBonus, shouldShowClaimedState, claimedBonus } = bonus;
  if (hasActiveBonus && pendingBonus) {
    return (
      <SurpriseBonusUnclaimed
        amount={pendingBonus.amount}
        isClaiming={bonus.isClaiming}
        failure={bonus.claimFailure}
        onClaim={() => void bonus.handleClaimBonus()}
        onLayout={onClaimLayout}
      />
    );
  }
  return shouldShowClaimedState && claimedBonus ? (
    <SurpriseBonusClaimed amount={claimedBonus.amount} isOnItsWay={isOnItsWay(claimedBonus)} />
  ) : (
    <SurpriseBonusNoBonus />
  );
}

const styles = StyleSheet.create((theme) => ({
  card: { padding: 0, gap: 0 },
  loading: {
    minHeight: 120,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.sm,
    padding: theme.spacing.xl,
  },
  content: { gap: theme.spacing.lg, padding: theme.spacing.xl },
}));
