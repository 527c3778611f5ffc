import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import { formatSpendableUsd } from '@/core/figures';
import { openConnectedAccounts } from '@/core/trading/linked/linkedAccountRecovery';
import { useLinkedAccounts, useLinkedPredictionAccountStore } from '@/core/trading/linked/linkedAccountStore';
import { dismissSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { SheetProps } from '@/frame/sheets/sheetPayloads';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { AccountFilterRow } from './AccountFilterRow';
import { type AccountFilterOption, getAccountFilterOptions } from './filterOptions';

const ID = 'portfolio.account-filter';

const dismiss = () => dismissSheet(SHEET_IDS.PORTFOLIO_ACCOUNT_FILTER);

/** Chooses the account whose positions, history and cash the portfolio shows. */
export function PortfolioAccountFilterSheet({
  cashBySelection,
  scrollRef,
}: SheetProps<typeof SHEET_IDS.PORTFOLIO_ACCOUNT_FILTER>) {
  const { t } = useTranslation();
  const { colors, sizes } = useUnistyles().theme;
  const isHidden = usePortfolioStore(selectIsBalanceHidden);
  const options = getAccountFilterOptions(useLinkedAccounts(), t);
  const selection = useLinkedPredictionAccountStore(({ portfolioSelection }) => portfolioSelection);
  const title = t('accountFilter.title', 'Show in portfolio');

  function getCashText({ key, attention }: AccountFilterOption): string | undefined {
    const cash = cashBySelection[key];
    if (attention || cash === undefined) return undefined;
    return isHidden
      ? HIDDEN
      : t('accountFilter.cash', '{{amount}} cash', { amount: formatSpendableUsd(cash) });
  }

  function choose(key: string): void {
    haptics.select();
    useLinkedPredictionAccountStore.getState().selectPortfolio(key);
    void dismiss().catch(() => undefined);
  }

  function manage(): void {
    haptics.select();
    // A screen that opens in the frame in which the sheet goes would go with it.
    void dismiss().then(
      () => void requestAnimationFrame(openConnectedAccounts),
      () => undefined,
    );
  }

  return (
    <View style={styles.sheet} testID={ID}>
      <View style={styles.heading}>
        <Text variant="h1" fontWeight="bold" align="center" accessibilityRole="header">
          {title}
        </Text>
        <Text variant="bodySmall" color="secondary" align="center">
          {t('accountFilter.subtitle', 'New trades keep using the account they use now.')}
        </Text>
      </View>
      <ScrollView ref={scrollRef} style={styles.list}>
        <View accessibilityRole="radiogroup" accessibilityLabel={title} style={styles.rows}>
          {options.map((option) => (
            <AccountFilterRow
              key={option.key}
              option={option}
              cash={getCashText(option)}
              selected={option.key === selection}
              onPress={() => choose(option.key)}
              testID={`${ID}.option.${option.key}`}
            />
          ))}
        </View>
      </ScrollView>
      <MotionPressable
        feedback="row"
        accessibilityRole="button"
        onPress={manage}
        testID={`${ID}.manage`}
        style={styles.manage}
      >
        <NativeIcon name="settings-outline" size={sizes.iconMd} color={colors.primary} />
        <Text variant="bodySmall" color="primary" fontWeight="semiBold" style={styles.manageText}>
          {t('accountFilter.manage', 'Manage accounts')}
        </Text>
        <NativeIcon name="chevron-forward" size={sizes.iconSm} color={colors.secondaryText} />
      </MotionPressable>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  sheet: { flexShrink: 1, gap: theme.spacing.lg, padding: theme.layout.pageGutter },
  heading: { gap: theme.spacing.xs },
  list: { flexGrow: 0, flexShrink: 1, maxHeight: 420 },
  rows: { gap: theme.spacing.xs },
  manage: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.rowMinHeight,
    paddingHorizontal: theme.spacing.md,
    borderTopWidth: theme.border.width,
    borderTopColor: theme.border.color,
  },
  manageText: { flex: 1 },
}));
