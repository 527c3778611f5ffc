import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { TokenImage } from '@/ui/display/TokenImage';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { withAlpha } from '@/ui/theme/withAlpha';
import { toSlug } from '../tokenTexts';
import { formatOwnedWorth, formatTokenBalance } from './ownedTokenBalances';
import type { OfferedToken } from './ownedTokenOptions';

export interface OwnedTokenRowProps<Token> {
  token: Token;
  chainLabel: string;
  isSelected: boolean;
  onPress: (token: Token) => void;
  showBalance: boolean;
  showValue: boolean;
  balance: number;
  usdValue: number;
  isCompact: boolean;
  /** Read out after the row's other texts when it is the current choice. */
  selectedLabel: string;
}

export function OwnedTokenRow<Token extends OfferedToken>({
  token,
  chainLabel,
  isSelected,
  onPress,
  showBalance,
  showValue,
  balance,
  usdValue,
  isCompact,
  selectedLabel,
}: OwnedTokenRowProps<Token>) {
  const { colors, sizes } = useUnistyles().theme;
  // A holding without a price is not shown as worth $0.
  const value = showValue && usdValue > 0 ? formatOwnedWorth(usdValue) : undefined;
  const amount = showBalance && balance > 0 ? formatTokenBalance(balance, token.decimals) : undefined;
  const spoken = [token.symbol, token.name, chainLabel, amount, value, isSelected && selectedLabel];
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="button"
      accessibilityLabel={spoken.filter(Boolean).join(', ')}
      accessibilityState={{ selected: isSelected }}
      onPress={() => onPress(token)}
      testID={`owned-token-selector.item.${toSlug(token.chainID)}.${toSlug(token.symbol)}`}
      style={[styles.row, isCompact && styles.compactRow, isSelected && styles.selectedRow]}
    >
      <TokenImage
        chainID={token.chainID}
        logoURI={token.logoURI}
        symbol={token.symbol}
        verified={false}
        size={isCompact ? 38 : 46}
      />
      <View style={styles.names}>
        <Text variant="body" fontWeight="semiBold" numberOfLines={1}>
          {token.symbol}
        </Text>
        <View style={styles.details}>
          <Text variant="caption" numberOfLines={1} style={styles.name}>
            {token.name || token.symbol}
          </Text>
          <View style={styles.dot} />
          <Text variant="caption" numberOfLines={1} style={styles.network}>
            {chainLabel}
          </Text>
        </View>
      </View>
      <View style={styles.values}>
        {value && (
          <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={1} style={styles.figure}>
            {value}
          </Text>
        )}
        {amount && (
          <Text variant="caption" numberOfLines={1} style={styles.figure}>
            {amount}
          </Text>
        )}
      </View>
      <View style={[styles.indicator, isSelected && styles.selectedIndicator]}>
        {isSelected && <NativeIcon name="checkmark" size={sizes.iconSm} color={colors.primaryContent} />}
      </View>
    </MotionPressable>
  );
}
OwnedTokenRow.displayName = 'OwnedTokenRow';

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingHorizontal: theme.spacing.md,
    paddingVertical: theme.spacing.sm,
    borderRadius: theme.radius.lg,
    borderWidth: 1,
    borderColor: 'transparent',
  },
  compactRow: { minHeight: 64 },
  selectedRow: { borderColor: theme.colors.primary, backgroundColor: withAlpha(theme.colors.primary, 0.06) },
  names: { flex: 1, minWidth: 0 },
  details: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  name: { flexShrink: 1 },
  dot: { width: 3, height: 3, borderRadius: theme.radius.full, backgroundColor: theme.colors.tertiaryText },
  network: { maxWidth: '46%', flexShrink: 0 },
  values: { maxWidth: '35%', alignItems: 'flex-end', gap: 2 },
  figure: { ...tabularFigures },
  indicator: {
    width: theme.sizes.iconLg,
    height: theme.sizes.iconLg,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    borderWidth: 1.5,
    borderColor: theme.semanticColors.separator.strong,
  },
  selectedIndicator: { borderColor: theme.colors.primary, backgroundColor: theme.colors.primary },
}));
