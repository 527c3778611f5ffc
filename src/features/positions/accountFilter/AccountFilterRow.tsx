import polymarketLogo from '@assets/images/chains/polymarket.png';
import appIcon from '@assets/images/icon.png';
import { Image, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import type { AccountFilterOption } from './filterOptions';

interface AccountFilterRowProps {
  option: AccountFilterOption;
  cash?: string;
  selected: boolean;
  onPress: () => void;
  testID: string;
}

/** One choice of what the portfolio shows. */
export function AccountFilterRow({ option, cash, selected, onPress, testID }: AccountFilterRowProps) {
  const { colors, sizes } = useUnistyles().theme;
  const { name, detail, mark, attention } = option;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="radio"
      accessibilityState={{ checked: selected }}
      accessibilityLabel={`${name}, ${detail}`}
      onPress={onPress}
      testID={testID}
      style={[styles.row, selected && styles.selected]}
    >
      <View style={styles.mark} accessibilityIgnoresInvertColors aria-hidden>
        {mark === 'all' ? (
          <NativeIcon name="albums-outline" size={sizes.iconMd} color={colors.secondaryText} />
        ) : (
          <Image source={mark === 'nuvra' ? appIcon : polymarketLogo} resizeMode="cover" style={FILLING} />
        )}
      </View>
      <View style={styles.texts}>
        <Text variant="bodySmall" color="primary" fontWeight="semiBold" numberOfLines={1}>
          {name}
        </Text>
        <View style={styles.facts}>
          <View style={styles.detail}>
            {attention && <NativeIcon name="alert-circle" size={sizes.iconSm} color={colors.warning} />}
            <Text
              variant="caption"
              color="secondary"
              numberOfLines={2}
              style={[styles.detailText, attention && { color: colors.warning }]}
            >
              {detail}
            </Text>
          </View>
          {cash !== undefined && (
            <Text variant="caption" color="secondary" style={tabularFigures}>
              {cash}
            </Text>
          )}
        </View>
      </View>
      <NativeIcon
        name={selected ? 'checkmark-circle' : 'ellipse-outline'}
        size={sizes.iconLg}
        color={selected ? colors.primary : colors.tertiaryText}
      />
    </MotionPressable>
  );
}

const MARK = responsiveSize(36);
const FILLING = { width: '100%', height: '100%' } as const;

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.rowMinHeight,
    padding: theme.spacing.md,
    borderRadius: theme.radius.lg,
  },
  selected: { backgroundColor: theme.semanticColors.surface.interactive },
  mark: {
    width: MARK,
    height: MARK,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: theme.radius.sm,
    backgroundColor: theme.semanticColors.surface.selected,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  /** The cash stands below the name: accounts differ in the end of their names only. */
  facts: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'space-between',
    columnGap: theme.spacing.sm,
  },
  // If it could grow, a phone would never wrap its row.
  detail: { flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  detailText: { flexShrink: 1 },
}));
