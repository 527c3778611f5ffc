import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAuth } from '@/core/auth/AuthProvider';
import { formatDateAs } from '@/platform/formats';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { type Translate, useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { shortenCashbackWallet, type TraderCashbackOffer } from './cashbackOffer';

/** Where the money comes from and goes to, and until when. */
export function CashbackDetails({ offer }: { offer: TraderCashbackOffer }) {
  const { t } = useTranslation();
  const { walletInfo } = useAuth();
  const date = dateOf(offer, t);
  return (
    <Surface style={styles.card} testID="trader-cashback.details">
      <DetailRow
        icon="wallet-outline"
        title={t('cashback.details.wallet', 'Your Nuvra wallet')}
        line={shortenCashbackWallet(offer.wallet ?? walletInfo?.solanaAddress)}
      >
        <View style={styles.network}>
          <Text variant="caption" fontWeight="semiBold">
            Solana
          </Text>
        </View>
      </DetailRow>
      <DetailRow
        icon="shield-checkmark-outline"
        title={t('cashback.details.treasury', 'Paid by the Nuvra treasury')}
        line={t('cashback.details.free', 'You pay no fee for it')}
      />
      {date && (
        <View style={styles.date}>
          <Text variant="bodySmall" color="secondary">
            {date.label}
          </Text>
          <Text variant="bodySmall" fontWeight="semiBold" align="right" style={styles.day}>
            {date.day}
          </Text>
        </View>
      )}
    </Surface>
  );
}

interface DetailRowProps {
  icon: string;
  title: string;
  line: string;
  children?: ReactNode;
}

function DetailRow({ icon, title, line, children }: DetailRowProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.row}>
      <View style={styles.icon}>
        <NativeIcon name={icon} size={20} color={colors.primary} />
      </View>
      <View style={styles.copy}>
        <Text variant="bodySmall" fontWeight="semiBold">
          {title}
        </Text>
        <Text variant="caption" color="secondary">
          {line}
        </Text>
      </View>
      {children}
    </View>
  );
}

/** The day that matters in this state, if the backend names it. */
function dateOf({ state, expiresAt, payout }: TraderCashbackOffer, t: Translate) {
  const dates: Record<string, [label: string, time: string | null | undefined]> = {
    eligible: [t('cashback.details.claimBy', 'Claim by'), expiresAt],
    expired: [t('cashback.details.endedOn', 'Ended on'), expiresAt],
    claimed: [t('cashback.details.deliveredOn', 'Delivered on'), payout?.completedAt],
  };
  const [label, time] = dates[state] ?? [];
  const at = Date.parse(time ?? '');
  if (!label || Number.isNaN(at)) return undefined;
  return { label, day: formatDateAs(at, { year: 'numeric', month: 'long', day: 'numeric' }) };
}

const styles = StyleSheet.create((theme) => ({
  card: { paddingHorizontal: theme.layout.cardPadding, paddingVertical: theme.spacing.sm },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
  },
  icon: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.md,
    backgroundColor: theme.colors.primarySoft,
  },
  copy: { flex: 1, minWidth: 0, gap: 2 },
  network: {
    paddingHorizontal: theme.spacing.sm,
    paddingVertical: theme.spacing.xs,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  date: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: theme.spacing.md,
    paddingVertical: theme.spacing.md,
    borderTopWidth: theme.border.width,
    borderTopColor: theme.border.color,
  },
  day: { flex: 1 },
}));
