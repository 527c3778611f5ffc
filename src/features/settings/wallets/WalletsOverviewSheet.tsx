import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { SelectionRow } from '@/ui/controls/SelectionRow';
import { useTranslation } from '@/ui/language';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { SheetHeader } from '@/ui/sheets/SheetHeader';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { useAccountConnections } from '../useAccountConnections';
import { ALL_WALLET_CHAINS, useWalletsOverview } from './useWalletsOverview';
import { WalletRow } from './WalletRow';

interface WalletsOverviewSheetProps extends Partial<SheetControls> {
  /** False where a header stands above it already. */
  showHeader?: boolean;
}

/** What the person's wallets hold, with their addresses. */
export function WalletsOverviewSheet({ showHeader = true, onClose, scrollRef }: WalletsOverviewSheetProps) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const { user, wallets, total, hasFailed, retry, selectedChain, setSelectedChain } = useWalletsOverview();
  const { copyAddress } = useAccountConnections(user);
  const selected = wallets.find(({ chain }) => chain === selectedChain);
  const overview = (
    <View style={[styles.content, showHeader && styles.inSheet]}>
      <View style={styles.balance}>
        <Text variant="bodySmall" color="secondary">
          {selected?.label ?? t('settings.wallets.total', 'In all wallets')}
        </Text>
        <Text variant="balance" fontWeight="bold" style={tabularFigures} testID="settings.wallets.total">
          {selected?.balance ?? total}
        </Text>
      </View>
      {hasFailed && (
        <RetryNotice
          message={t('sheets.tokenSelector.incomplete', 'Some tokens or balances couldn’t be loaded.')}
          onRetry={retry}
          testID="settings.wallets.incomplete"
        />
      )}
      <View role="radiogroup" style={styles.rows}>
        <SelectionRow
          leftContent={<NativeIcon name="layers-outline" size={sizes.iconLg} color={colors.typography} />}
          title={t('settings.wallets.all', 'All chains')}
          subtitle={t('settings.wallets.allText', 'Solana, Base, BNB, Polygon and Robinhood')}
          selected={!selected}
          onPress={() => setSelectedChain(ALL_WALLET_CHAINS)}
          testID="settings.wallets.select.all"
        />
        {wallets.map((wallet) => (
          <WalletRow
            key={wallet.address}
            wallet={wallet}
            isSelected={wallet.chain === selectedChain}
            onSelect={() => setSelectedChain(wallet.chain)}
            onCopy={() => void copyAddress(wallet.address, wallet.chain)}
          />
        ))}
      </View>
    </View>
  );
  return (
    <View style={styles.sheet} testID="settings.wallets">
      {showHeader ? (
        <>
          <SheetHeader title={t('settings.wallets.title', 'Your wallets')} onClose={onClose} />
          <ScrollView ref={scrollRef}>{overview}</ScrollView>
        </>
      ) : (
        overview
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  sheet: { flexShrink: 1 },
  content: { gap: theme.spacing.lg, paddingVertical: theme.spacing.lg },
  inSheet: { paddingHorizontal: theme.layout.pageGutter },
  balance: {
    gap: theme.spacing.xs,
    padding: theme.layout.cardPadding,
    borderRadius: theme.layout.cardRadius,
    backgroundColor: theme.colors.primarySoft,
  },
  rows: { gap: theme.spacing.sm },
}));
