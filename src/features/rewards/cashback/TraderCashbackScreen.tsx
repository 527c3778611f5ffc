import { ActivityIndicator, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useFreshReads } from '@/core/query/useFreshReads';
import { useGuestGuard } from '@/core/sdk/account/useGuestGuard';
import { useSession } from '@/core/session/hooks';
import { goBack } from '@/frame/goBack';
import { SmoothScreenHeader } from '@/frame/headers/smooth/SmoothScreenHeader';
import { useIsScreenShown } from '@/frame/useIsScreenShown';
import { Button } from '@/ui/controls/Button';
import { EmptyState } from '@/ui/feedback/EmptyState';
import { LoadFailure } from '@/ui/feedback/LoadFailure';
import { useTranslation } from '@/ui/language';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { CashbackArtwork } from './CashbackArtwork';
import { CashbackDetails } from './CashbackDetails';
import {
  type CashbackStatusCopy,
  formatCashbackAmount,
  getCashbackStatusCopy,
  type TraderCashbackOffer,
} from './cashbackOffer';
import { useCashbackAction } from './useCashbackAction';
import { traderCashbackQueryKey, useTraderCashback } from './useTraderCashback';

/** A trader's private reward: claimed here, and followed into the wallet. */
export function TraderCashbackScreen() {
  const { t } = useTranslation();
  const cashback = useTraderCashback();
  useFreshReads([traderCashbackQueryKey], useIsScreenShown());
  const handlePrimaryAction = useCashbackAction(cashback);
  const { offer, claim } = cashback;
  const copy = offer && getCashbackStatusCopy(offer);
  return (
    <ScreenWrapper testID="trader-cashback.screen">
      <SmoothScreenHeader
        title={t('cashback.title', 'Trader cashback')}
        backButton={{ onPress: () => goBack('/airdrop') }}
      />
      <ScrollView showsVerticalScrollIndicator={false} contentContainerStyle={styles.page}>
        {offer && copy ? (
          <>
            <Hero offer={offer} copy={copy} />
            {offer.state !== 'ineligible' && <CashbackDetails offer={offer} />}
            <Text variant="caption" color="secondary" align="center">
              {t(
                'cashback.disclaimer',
                'A private reward for selected traders. It is paid once, in USDC, to your own wallet.',
              )}
            </Text>
          </>
        ) : (
          <WithoutOffer cashback={cashback} />
        )}
      </ScrollView>
      {offer && copy && (
        <View style={styles.action}>
          <Button
            size="full"
            variant={offer.state === 'eligible' ? 'primary' : 'secondary'}
            disabled={offer.state === 'processing'}
            loading={claim.isPending}
            onPress={() => void handlePrimaryAction()}
            testID="trader-cashback.action"
          >
            {copy.action}
          </Button>
        </View>
      )}
    </ScreenWrapper>
  );
}

function Hero({ offer, copy }: { offer: TraderCashbackOffer; copy: CashbackStatusCopy }) {
  return (
    <View style={styles.hero}>
      <View style={styles.glow}>
        <View style={styles.artwork}>
          <CashbackArtwork size={72} />
        </View>
      </View>
      <Text variant="caption" fontWeight="bold" align="center" style={styles.eyebrow}>
        {copy.eyebrow}
      </Text>
      {offer.state !== 'ineligible' && (
        <View style={styles.amount} testID="trader-cashback.amount">
          <Text variant="balanceMega" style={tabularFigures}>
            {formatCashbackAmount(offer.amountUsd)}
          </Text>
          <View style={styles.currency}>
            <Text variant="caption" fontWeight="bold">
              USDC
            </Text>
          </View>
        </View>
      )}
      <View accessibilityLiveRegion="polite" style={styles.status} testID="trader-cashback.status">
        <Text variant="heading" align="center" accessibilityRole="header">
          {copy.title}
        </Text>
        <Text variant="body" color="secondary" align="center">
          {copy.body}
        </Text>
      </View>
    </View>
  );
}

/** While there is no offer to show: why, and what to do about it. */
function WithoutOffer({ cashback }: { cashback: ReturnType<typeof useTraderCashback> }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { requireAuth } = useGuestGuard();
  const { state } = useSession();
  const { data, offer, isError, refetch } = cashback;
  if (state.status === 'signed_out') {
    return (
      <EmptyState
        animated={false}
        icon="person-outline"
        title={t('cashback.guest.title', 'Sign in to see your rewards')}
        subtitle={t('cashback.guest.line', 'Cashback is offered to traders with an account.')}
        primaryAction={{
          label: t('cashback.guest.signIn', 'Sign in'),
          onPress: () => void requireAuth(t('cashback.guest.context', 'Claim cashback')),
        }}
        testID="trader-cashback.guest"
      />
    );
  }
  if (offer) {
    return (
      <EmptyState
        animated={false}
        icon="gift-outline"
        title={t('cashback.unknown.title', 'Your reward is in good hands')}
        subtitle={t('cashback.unknown.line', 'Update Nuvra to see where it stands.')}
        testID="trader-cashback.unknown"
      />
    );
  }
  if (data) {
    return (
      <EmptyState
        animated={false}
        icon="gift-outline"
        title={t('cashback.ineligible.title', 'No cashback to claim yet')}
        subtitle={t(
          'cashback.ineligible.body',
          'Eligible trader rewards will appear here when they’re available.',
        )}
        testID="trader-cashback.none"
      />
    );
  }
  if (isError) {
    return (
      <LoadFailure
        title={t('cashback.failed.title', 'Your cashback didn’t load')}
        subtitle={t('cashback.failed.line', 'Nothing is lost. Check your connection and try again.')}
        onRetry={() => void refetch()}
        testID="trader-cashback.failed"
      />
    );
  }
  return (
    <View style={styles.loading}>
      <ActivityIndicator
        color={colors.primary}
        accessibilityLabel={t('cashback.loading', 'Loading your cashback')}
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  page: {
    flexGrow: 1,
    gap: theme.spacing.xxl,
    paddingHorizontal: theme.layout.pageGutter,
    paddingTop: theme.spacing.lg,
    paddingBottom: theme.spacing.xxxl,
  },
  hero: { alignItems: 'center', gap: theme.spacing.md },
  glow: {
    padding: theme.spacing.lg,
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primarySoft,
  },
  artwork: {
    width: 112,
    height: 112,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.brandCanvas,
  },
  eyebrow: { color: theme.colors.primary, letterSpacing: 1 },
  amount: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.sm,
  },
  currency: {
    paddingHorizontal: theme.spacing.md,
    paddingVertical: theme.spacing.xs,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  status: { gap: theme.spacing.sm },
  action: { paddingHorizontal: theme.layout.pageGutter, paddingVertical: theme.spacing.md },
  loading: { flex: 1, minHeight: 240, alignItems: 'center', justifyContent: 'center' },
}));
