import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { isComboEligible } from '@/core/markets/outcomes/comboEligibility';
import type { SportsMarket } from '@/core/sports/hubGame';
import { ComboBadge } from '@/features/cards/outcomes/ComboMarks';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { getTokensForMarket } from '../../markets/outcomeTokens';

/** What else can be done with a market: put it into a combo, look at its book. */
export function RowHeaderActions({ market }: { market: SportsMarket }) {
  return (
    <View style={styles.actions}>
      {isComboEligible(market.comboEligibility) && (
        <View>
          <ComboBadge />
        </View>
      )}
      <DepthSheetButton market={market} />
    </View>
  );
}

/** Opens the order book of the market's first outcome, to read only. */
export function DepthSheetButton({ market }: { market: SportsMarket }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const tokens = getTokensForMarket(market);
  if (!tokens) return null;
  const open = () =>
    void presentSheet(SHEET_IDS.SPORTS_MARKET_DEPTH, {
      tokenId: tokens.yesTokenId,
      conditionId: market.conditionId,
      marketLabel: market.question || t('sports.terminal.market', 'Market'),
    });
  return (
    <MotionPressable
      feedback="compact"
      role="button"
      aria-label={t('sports.terminal.openOrderBook', 'Open order book')}
      hitSlop={8}
      onPress={open}
      testID="sports.market.book"
      style={styles.book}
    >
      <NativeIcon name="book-outline" size={responsiveSize(16)} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  actions: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.sm },
  book: {
    width: theme.sizes.containerSm,
    height: theme.sizes.containerSm,
    alignItems: 'center',
    justifyContent: 'center',
  },
}));
