import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatAddress } from '@/core/assets/formatters/addresses';
import { APP_CHAIN } from '@/core/sdk/chains';
import { StrayUsdcNotice } from '@/features/transfers/strayUsdc/StrayUsdcNotice';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { WalletEntry } from '../accountConnections';
import { WalletLogoStack } from './WalletLogoStack';
import { getWalletGroupChain, getWalletGroupLabel, groupWalletsByAddress } from './walletGroups';

interface WalletAddressListProps {
  wallets: readonly WalletEntry[];
  polymarketProxyAddress?: string | null;
  onCopyAddress: (address: string, chain: string) => unknown;
  testID?: string;
  testIDPrefix?: string;
}

/** Somebody's addresses, each once, to be copied. */
export function WalletAddressList({
  wallets,
  polymarketProxyAddress,
  onCopyAddress,
  testID,
  testIDPrefix = 'settings.wallet-address',
}: WalletAddressListProps) {
  const { t } = useTranslation();
  const rows: AddressRecord[] = groupWalletsByAddress(wallets).map(({ address, chains }) => {
    const chain = getWalletGroupChain(chains);
    const label = getWalletGroupLabel(chains) ?? chain;
    const copyLabel = t('settings.wallets.copyAddress', 'Copy {{chain}} address', { chain: label });
    return { id: chain, label, copyLabel, chain, address, chains };
  });
  if (polymarketProxyAddress) {
    rows.push({
      id: 'polymarket',
      label: t('settings.wallets.trading', 'Trading account (Polygon only)'),
      copyLabel: t('settings.wallets.copyTrading', 'Copy the address of your trading account'),
      chain: APP_CHAIN.POLYGON,
      address: polymarketProxyAddress,
      chains: [APP_CHAIN.POLYGON],
      // Exchanges pay out plain USDC, which nobody can trade with there.
      note: t('settings.wallets.tradingTakes', 'Takes only pUSD and USDC.e. To pay in, use “{{addFunds}}”.', {
        addFunds: t('deposit.title', 'Add funds'),
      }),
    });
  }
  return (
    <View style={styles.card} testID={testID}>
      {rows.length === 0 && (
        <View style={styles.row}>
          <Text variant="bodySmall" color="secondary">
            {t('settings.wallets.none', 'Your wallets are being set up…')}
          </Text>
        </View>
      )}
      {rows.map(({ id, chain, ...row }, index) => (
        <View key={id}>
          {index > 0 && <View style={styles.divider} />}
          <AddressRow
            {...row}
            onCopy={() => onCopyAddress(row.address, chain)}
            testID={`${testIDPrefix}.${id}`}
          />
        </View>
      ))}
      {polymarketProxyAddress && <StrayUsdcNotice />}
    </View>
  );
}

interface AddressDetails {
  label: string;
  copyLabel: string;
  address: string;
  chains: readonly string[];
  /** What else there is to know before anybody pays into it. */
  note?: string;
}

interface AddressRecord extends AddressDetails {
  id: string;
  chain: string;
}

interface AddressRowProps extends AddressDetails {
  onCopy: () => void;
  testID: string;
}

function AddressRow({ label, copyLabel, address, chains, note, onCopy, testID }: AddressRowProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.row} testID={testID}>
      <WalletLogoStack chains={chains} />
      <View style={styles.identity}>
        <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={2}>
          {label}
        </Text>
        <Text variant="caption" color="secondary" aria-label={address} style={tabularFigures}>
          {formatAddress(address)}
        </Text>
        {note && (
          <Text variant="caption" color="secondary">
            {note}
          </Text>
        )}
      </View>
      <MotionPressable
        accessibilityRole="button"
        accessibilityLabel={copyLabel}
        hitSlop={8}
        onPress={onCopy}
        testID={`${testID}.copy`}
        style={styles.copy}
      >
        <NativeIcon name="copy-outline" size={sizes.iconSm} color={colors.typography} />
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    overflow: 'hidden',
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
    borderRadius: theme.layout.cardRadius,
    backgroundColor: theme.semanticColors.surface.group,
  },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: 52,
    paddingHorizontal: theme.layout.cardPadding,
    paddingVertical: theme.spacing.sm,
  },
  divider: { height: theme.border.width, backgroundColor: theme.border.color },
  identity: { flex: 1, minWidth: 0 },
  copy: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
}));
