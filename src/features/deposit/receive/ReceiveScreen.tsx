import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { ChainManifest } from '@/core/assets/manifest/chainManifest';
import { useChainManifest } from '@/core/assets/manifest/useChainManifest';
import { useAuth } from '@/core/auth/AuthProvider';
import { APP_CHAIN } from '@/core/sdk/chains';
import { Badge } from '@/ui/badge/Badge';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { ExternalWalletSelector } from '@/ui/display/ExternalWalletSelector';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import {
  type ChainReference,
  getWalletAddressForChain,
  listCatalogChains,
  resolveChainCatalogItem,
} from '../chainCatalog';
import { useReceiveBalanceRefresh } from '../data/useReceiveBalanceRefresh';
import { CopyReceiveAddress } from './CopyReceiveAddress';
import { QRCode } from './QRCode';
import type { ReceiveCryptoPayload } from './receiveCryptoPayload';
import { useExternalWallets } from './useExternalWallets';

interface ReceiveScreenProps extends ReceiveCryptoPayload {
  onChainSelect?: (chain: string) => void;
}

/** The person's address on one chain: to scan, to copy, and to open another wallet with. */
export function ReceiveScreen({
  chain = APP_CHAIN.SOLANA,
  tokenSymbol,
  tokenName,
  showChainSelection = false,
  onChainSelect,
}: ReceiveScreenProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { manifest } = useChainManifest();
  const { walletInfo } = useAuth();
  const { isLoading, getWalletsForChain, openWallet } = useExternalWallets();
  useReceiveBalanceRefresh(true);

  const solanaAddress = walletInfo?.solanaAddress ?? '';
  const bnbAddress = walletInfo?.bnbAddress ?? '';
  const item = resolveChainCatalogItem(manifest, chain);
  const address =
    getWalletAddressForChain(manifest, chain, { solana: solanaAddress, eip155: bnbAddress }) ?? '';
  const walletChain = item?.key ?? String(chain);
  const token = tokenSymbol || tokenName;

  return (
    <View style={styles.screen}>
      <ChainSelectionBadges
        solanaAddress={solanaAddress}
        bnbAddress={bnbAddress}
        chain={chain}
        manifest={manifest}
        onChainSelect={onChainSelect}
        showChainSelection={showChainSelection}
      />
      <QRCode address={address} chain={item} />
      <CopyReceiveAddress address={address} chain={item} />
      <ExternalWalletSelector
        wallets={getWalletsForChain(walletChain)}
        isLoading={isLoading}
        title={t('receive.wallets.title', 'Receive from one of your wallets')}
        subtitle={t('receive.wallets.line', 'Choose a wallet app to continue')}
        layout="grid"
        transparentItems
        showChainSupport={false}
        chain={walletChain}
        address={address}
        onWalletSelect={(wallet) => openWallet(wallet, { address, chain: walletChain })}
        containerStyle={styles.wide}
        testID="receive.wallets"
      />
      <View style={styles.notice} testID="receive.notice">
        <View style={styles.noticeTitle}>
          <NativeIcon name="alert-circle-outline" size={responsiveSize(20)} color={colors.down} />
          <Text variant="body" fontWeight="semiBold">
            {t('receive.notice.title', 'Check the asset and network')}
          </Text>
        </View>
        <Text variant="bodySmall" color="secondary" align="center">
          {!item
            ? t('receive.notice.noChain', 'This chain is not supported by the current wallet configuration.')
            : token
              ? t(
                  'receive.notice.line',
                  'Send {{token}} only on {{network}}. Unsupported assets may not appear in your balance.',
                  { token, network: item.label },
                )
              : t(
                  'receive.notice.anyToken',
                  'Send supported crypto only on {{network}}. Unsupported assets may not appear in your balance.',
                  { network: item.label },
                )}
        </Text>
      </View>
    </View>
  );
}

interface ChainSelectionBadgesProps extends Pick<ReceiveScreenProps, 'onChainSelect' | 'showChainSelection'> {
  solanaAddress: string;
  bnbAddress: string;
  chain: ChainReference;
  manifest: ChainManifest;
}

/** The chains on which the person can receive. Polygon holds their cash, which has a deposit screen of its own. */
export function ChainSelectionBadges({
  solanaAddress,
  bnbAddress,
  chain,
  manifest,
  onChainSelect,
  showChainSelection,
}: ChainSelectionBadgesProps) {
  const { t } = useTranslation();
  if (!showChainSelection || !onChainSelect) return null;
  const addresses = { solana: solanaAddress, eip155: bnbAddress };
  const offered = listCatalogChains(manifest).filter(
    ({ key }) =>
      key.toLowerCase() !== APP_CHAIN.POLYGON && getWalletAddressForChain(manifest, key, addresses) !== null,
  );
  return (
    <View style={styles.chooser}>
      <Text variant="h2" fontWeight="semiBold" accessibilityRole="header">
        {t('receive.title', 'Receive')}
      </Text>
      <View style={styles.badges}>
        {offered.map(({ key, shortLabel }) => (
          <Badge
            key={key}
            text={shortLabel}
            size="md"
            variant={key === chain ? 'primary' : 'outline'}
            selected={key === chain}
            onPress={() => {
              haptics.select();
              onChainSelect(key);
            }}
            style={styles.badge}
            testID={`receive.chain.${key}`}
          />
        ))}
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  screen: { alignItems: 'center', gap: theme.spacing.xl },
  wide: { alignSelf: 'stretch' },
  chooser: { alignSelf: 'stretch', alignItems: 'center', gap: theme.spacing.lg },
  badges: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: theme.spacing.lg },
  badge: { minWidth: responsiveSize(100) },
  notice: {
    alignSelf: 'stretch',
    alignItems: 'center',
    gap: theme.spacing.sm,
    padding: theme.layout.cardPadding,
    borderRadius: theme.radius.lg,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  noticeTitle: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
}));
