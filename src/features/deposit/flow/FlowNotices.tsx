import { router } from 'expo-router';
import { ActivityIndicator, ScrollView } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { EmptyState, type EmptyStateProps } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { useIsSlow } from '@/ui/late';

// What stands in the place of an address while there can be none.

function Notice(props: EmptyStateProps) {
  return (
    <ScrollView contentContainerStyle={styles.notice}>
      <EmptyState animated={false} {...props} />
    </ScrollView>
  );
}

/** Cash lies in an account of the person's own. Before that exists, there is nothing that could be paid into. */
export function NeedsSetup() {
  const { t } = useTranslation();
  return (
    <Notice
      icon="shield-checkmark-outline"
      title={t('deposit.setup.title', 'Set up trading first')}
      subtitle={t(
        'deposit.setup.line',
        'Your Cash lives in an account of your own. Creating it takes a moment and costs nothing. Then you get your deposit address.',
      )}
      primaryAction={{
        label: t('deposit.setup.start', 'Set up trading'),
        variant: 'primary',
        onPress: () => void presentSheet(SHEET_IDS.TRADING_SETUP, { platforms: ['polymarket'] }),
      }}
      testID="funding.setup"
    />
  );
}

export function SignInFirst() {
  const { t } = useTranslation();
  const { isGuestMode, requireAuth } = useGuestGuard({
    actionContext: t('signIn.context.addFunds', 'Add funds'),
  });
  return (
    <Notice
      icon="wallet-outline"
      title={t('deposit.signIn.title', 'Sign in to add funds')}
      subtitle={t('deposit.signIn.line', 'Every deposit address belongs to one person.')}
      primaryAction={{
        label: t('deposit.signIn.action', 'Sign in'),
        onPress: () => (isGuestMode ? requireAuth() : router.push('/(wallet)')),
      }}
      testID="funding.signed-out"
    />
  );
}

export function OptionsFailed({ message, onRetry }: { message?: string; onRetry: () => void }) {
  const { t } = useTranslation();
  return (
    <ScrollView contentContainerStyle={styles.notice}>
      <LoadFailure
        title={t('deposit.options.failed', 'Deposits could not load')}
        subtitle={message || t('deposit.failed.line', 'Check your connection and try again.')}
        onRetry={onRetry}
        testID="funding.options.failed"
      />
    </ScrollView>
  );
}

export function NoOptions() {
  const { t } = useTranslation();
  return (
    <Notice
      icon="time-outline"
      title={t('deposit.unavailable.options', 'Nothing can be added right now')}
      subtitle={t('deposit.options.none', 'Please come back a little later.')}
      testID="funding.options.none"
    />
  );
}

export function Waiting() {
  const { colors } = useUnistyles().theme;
  const isSlow = useIsSlow(true);
  return isSlow ? <ActivityIndicator color={colors.primary} style={{ flex: 1 }} /> : null;
}

const styles = StyleSheet.create((theme) => ({
  notice: { flexGrow: 1, justifyContent: 'center', padding: theme.layout.pageGutter },
}));
