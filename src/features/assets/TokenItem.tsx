import { Pressable, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatPriceChange, formatTokenAmount, formatUsdValue } from '@/core/assets/formatters/values';
import { useTokenItemPrice } from '@/core/assets/prices/tokenItemPrice';
import type { SelectorToken } from '@/core/assets/selector/selectorToken';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { spokenState } from '@/ui/controls/spokenState';
import { Price } from '@/ui/display/Price';
import { TokenImage } from '@/ui/display/TokenImage';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { withAlpha } from '@/ui/theme/withAlpha';
import { getChainLabel } from './chainLabels';

export interface TokenItemProps {
  token: SelectorToken;
  /** How much of it the person holds, in whole units. */
  balance?: number;
  isDisabled?: boolean;
  isSelected?: boolean;
  /** By the catalogue. A portfolio row's own `verified` says only that it is not taken for spam. */
  isVerified?: boolean;
  onPress?: () => void;
  /** A word or two beside the symbol, such as "Apple Pay". */
  accessoryBadge?: string;
  accessibilityLabel?: string;
  testID?: string;
}

/** A token's row: what is held of it and what that is worth, or else its price. Its list keeps the price live. */
export function TokenItem({
  token,
  balance = 0,
  isDisabled = false,
  isSelected = false,
  isVerified = false,
  onPress,
  accessoryBadge,
  accessibilityLabel,
  testID,
}: TokenItemProps) {
  const { colors, sizes } = useUnistyles().theme;
  const styles = tokenItemStyles;
  const symbol = token.symbol || token.name || '';
  const amount = formatTokenAmount(balance, false);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={accessibilityLabel}
      // A label hides the texts of the row from screen readers.
      accessibilityHint={amount ? `${amount} ${symbol}` : undefined}
      {...spokenState({ selected: isSelected, disabled: isDisabled })}
      disabled={isDisabled}
      onPress={onPress}
      testID={testID}
      style={({ pressed }) => [
        styles.row,
        isSelected && styles.selected,
        pressed && styles.pressed,
        isDisabled && styles.disabled,
      ]}
    >
      <View style={styles.left}>
        <TokenImage
          chainID={token.chainID}
          logoURI={token.logoURI ?? undefined}
          symbol={symbol}
          verified={isVerified}
          size={responsiveSize(42)}
        />
        <View style={styles.names}>
          <View style={styles.titleRow}>
            <Text variant="body" fontWeight="semiBold" numberOfLines={1} style={styles.shrinking}>
              {symbol}
            </Text>
            <Text variant="caption" color="tertiary" numberOfLines={1} style={styles.shrinking}>
              {getChainLabel(token.chainID)}
            </Text>
            {accessoryBadge ? (
              <View style={styles.badge}>
                <Text variant="small" fontWeight="bold" color="onPrimary" numberOfLines={1}>
                  {accessoryBadge}
                </Text>
              </View>
            ) : null}
          </View>
          <Text variant="caption" numberOfLines={1}>
            {amount ? `${amount} ${symbol}` : token.name}
          </Text>
        </View>
      </View>
      <LiveFigures token={token} balance={balance} />
      {isSelected && (
        <View style={styles.checkmark}>
          <NativeIcon name="checkmark-circle" size={sizes.iconMd} color={colors.primary} />
        </View>
      )}
    </Pressable>
  );
}

/** All that a tick draws again. Without a price there are no figures: unknown is not $0. */
function LiveFigures({ token, balance }: { token: SelectorToken; balance: number }) {
  const { price, change } = useTokenItemPrice(token);
  const styles = tokenItemStyles;
  if (price === 0) return null;
  return (
    <View style={styles.right}>
      {balance > 0 ? (
        <Text variant="bodySmall" fontWeight="semiBold" numberOfLines={1} style={styles.figure}>
          {formatUsdValue(price * balance, false)}
        </Text>
      ) : (
        <Price value={price} variant="caption" color="primary" numberOfLines={1} />
      )}
      {change !== undefined && (
        <Text variant="caption" numberOfLines={1} style={[styles.figure, styles.change(Math.sign(change))]}>
          {formatPriceChange(change)}
        </Text>
      )}
    </View>
  );
}

export const tokenItemStyles = StyleSheet.create((theme) => ({
  row: {
    minHeight: responsiveSize(64),
    flexDirection: 'row',
    alignItems: 'center',
    gap: responsiveSize(theme.spacing.md),
    paddingHorizontal: responsiveSize(theme.spacing.md),
    paddingVertical: responsiveSize(theme.spacing.sm),
    borderRadius: theme.radius.lg,
  },
  pressed: { opacity: 0.7 },
  selected: { backgroundColor: withAlpha(theme.colors.primary, 0.07) },
  disabled: { opacity: 0.4 },
  left: {
    flex: 1,
    minWidth: 0,
    flexDirection: 'row',
    alignItems: 'center',
    gap: responsiveSize(theme.spacing.md),
  },
  names: { flex: 1, minWidth: 0 },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: responsiveSize(theme.spacing.sm) },
  shrinking: { flexShrink: 1 },
  badge: {
    paddingHorizontal: responsiveSize(theme.spacing.sm),
    paddingVertical: responsiveSize(2),
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primary,
  },
  right: { maxWidth: '40%', alignItems: 'flex-end', gap: responsiveSize(2) },
  figure: { ...tabularFigures },
  change: (direction: number) => ({
    color: direction > 0 ? theme.colors.up : direction < 0 ? theme.colors.down : theme.colors.secondaryText,
  }),
  checkmark: { width: responsiveSize(theme.sizes.iconMd), alignItems: 'center' },
}));
