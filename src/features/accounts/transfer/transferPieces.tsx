import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { AccountLogo } from '../AccountLogo';

interface AccountSummaryProps {
  /** Its part in the transfer: "From" or "To". */
  label: string;
  name: string;
  detail: string;
  kind: string;
}

export function AccountSummary({ label, name, detail, kind }: AccountSummaryProps) {
  return (
    <View style={styles.summary}>
      <AccountLogo kind={kind} />
      <View style={styles.summaryTexts}>
        <Text variant="caption" color="secondary">
          {label}
        </Text>
        <Text variant="bodySmall" fontWeight="bold" color="primary" numberOfLines={1}>
          {name}
        </Text>
        <Text variant="caption" color="secondary" numberOfLines={1}>
          {detail}
        </Text>
      </View>
    </View>
  );
}

interface RouteKinds {
  sourceKind: string;
  destinationKind: string;
}

export function TransferRoute({ sourceKind, destinationKind }: RouteKinds) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  return (
    <View
      accessible
      role="img"
      aria-label={t('accountTransfer.route', 'Cash transfer route')}
      style={styles.route}
    >
      <AccountLogo kind={sourceKind} large />
      <View style={styles.line} />
      <View style={styles.arrow}>
        <NativeIcon name="arrow-forward" size={20} color={theme.colors.primaryContent} />
      </View>
      <View style={styles.line} />
      <AccountLogo kind={destinationKind} large />
    </View>
  );
}

interface ReceiptProps extends RouteKinds {
  amount: string;
  sourceLabel: string;
  destinationLabel: string;
}

export function TransferResultReceipt({
  amount,
  sourceKind,
  sourceLabel: source,
  destinationKind,
  destinationLabel: destination,
}: ReceiptProps) {
  const { t } = useTranslation();
  const { theme } = useUnistyles();
  const spoken = t(
    'accountTransfer.receipt',
    '{{amount}} pUSD from {{source}} to {{destination}} on Polygon',
    {
      amount,
      source,
      destination,
    },
  );
  return (
    <View accessible role="img" aria-label={spoken} style={styles.receipt}>
      <Text variant="h1" fontWeight="bold" align="center">{`$${amount}`}</Text>
      <Text variant="caption" color="secondary" align="center">
        {t('accountTransfer.asset', 'pUSD · Polygon')}
      </Text>
      <View style={styles.divider} />
      <View style={styles.ends}>
        <ReceiptEnd kind={sourceKind} label={source} />
        <NativeIcon name="arrow-forward" size={20} color={theme.colors.primary} />
        <ReceiptEnd kind={destinationKind} label={destination} />
      </View>
    </View>
  );
}

function ReceiptEnd({ kind, label }: { kind: string; label: string }) {
  return (
    <View style={styles.end}>
      <AccountLogo kind={kind} />
      <Text variant="caption" fontWeight="semiBold" color="primary" align="center" numberOfLines={2}>
        {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  summary: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  summaryTexts: { flex: 1, minWidth: 0 },
  route: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: theme.spacing.sm },
  line: { width: responsiveSize(28), height: 2, backgroundColor: theme.border.color },
  arrow: {
    width: responsiveSize(theme.sizes.containerSm),
    height: responsiveSize(theme.sizes.containerSm),
    borderRadius: theme.radius.full,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.colors.primary,
  },
  receipt: {
    padding: theme.layout.groupPadding,
    borderRadius: theme.layout.groupRadius,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  divider: {
    height: theme.border.width,
    marginVertical: theme.spacing.lg,
    backgroundColor: theme.border.color,
  },
  ends: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  end: { flex: 1, alignItems: 'center', gap: theme.spacing.sm },
}));
