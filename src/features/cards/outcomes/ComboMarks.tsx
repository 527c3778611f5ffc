import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';

function LayersIcon() {
  const { colors } = useUnistyles().theme;
  return <NativeIcon name="layers-outline" size={responsiveSize(12)} color={colors.secondaryText} />;
}

interface ComboBadgeProps {
  /** How many of its picks can go into a combo; written out from two on. */
  count?: number;
  compact?: boolean;
  iconOnly?: boolean;
}

/** Says that a market, or so many picks of an event, can go into a combo. */
export function ComboBadge({ count, compact = false, iconOnly = false }: ComboBadgeProps) {
  const { t } = useTranslation();
  const label =
    typeof count === 'number' && count > 1
      ? t('prediction.combo.picks', '{{number}} Combo picks', { number: count })
      : t('prediction.combo.badge', 'Combo');
  return (
    <View
      accessible
      accessibilityRole="text"
      aria-label={label}
      testID="prediction.comboBadge"
      style={[styles.badge, compact && styles.compact]}
    >
      <LayersIcon />
      {!iconOnly && (
        <Text
          variant="caption"
          color="secondary"
          fontWeight="semiBold"
          letterSpacing={0.1}
          style={styles.label}
        >
          {label}
        </Text>
      )}
    </View>
  );
}

/**
 * The same mark beside a single outcome. Whoever shows it says "Combo eligible" in their own label. `bare` is without
 * its circle, for a small button.
 */
export function ComboSelectionGlyph({ bare = false }: { bare?: boolean }) {
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      testID="prediction.comboSelectionGlyph"
      style={!bare && styles.glyph}
    >
      <LayersIcon />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  badge: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    maxWidth: '100%',
    minHeight: responsiveSize(22),
    gap: responsiveSize(4),
    paddingHorizontal: responsiveSize(7),
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: withAlpha(theme.colors.typography, 0x24 / 255),
    backgroundColor: withAlpha(theme.colors.typography, 0x05 / 255),
  },
  compact: {
    minHeight: responsiveSize(16),
    flexShrink: 0,
    paddingHorizontal: 0,
    borderWidth: 0,
    backgroundColor: 'transparent',
  },
  label: { flexShrink: 1 },
  glyph: {
    width: responsiveSize(20),
    height: responsiveSize(20),
    borderRadius: responsiveSize(10),
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: withAlpha(theme.colors.typography, 0x20 / 255),
    backgroundColor: withAlpha(theme.colors.typography, 0x05 / 255),
  },
}));
