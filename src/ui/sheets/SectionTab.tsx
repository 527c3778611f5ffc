import { Image, type ImageSource } from 'expo-image';
import { View } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { countText } from '@/ui/badge/badgeText';
import { type IconFamily, NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { FilterPill } from './FilterPill';
import { PagerTabLabel } from './PagerTabs';

interface SectionTabIcon {
  /** A picture; wins over the glyph. */
  source?: ImageSource | number | string;
  width?: number;
  height?: number;
  name?: string;
  sf?: string;
  family?: IconFamily;
}

export interface SectionTabItem {
  key: string;
  label: string;
  icon?: SectionTabIcon;
  /** A count after the label. */
  badge?: number;
  /** A dot after the label when there is no count. */
  showDot?: boolean;
  disabled?: boolean;
  accessibilityLabel?: string;
  testID?: string;
}

interface SectionTabProps {
  item: SectionTabItem;
  index: number;
  isSelected: boolean;
  isPill: boolean;
  isCompact: boolean;
  isEqualWidth: boolean;
  hasIndicator: boolean;
  pagerPosition?: SharedValue<number>;
  onPress: () => void;
  testID: string;
}

/** One tab of a strip. */
export function SectionTab({
  item,
  index,
  isSelected,
  isPill,
  isCompact,
  isEqualWidth,
  hasIndicator,
  pagerPosition,
  onPress,
  testID,
}: SectionTabProps) {
  const { colors } = useUnistyles().theme;
  const { label, disabled = false, accessibilityLabel = label } = item;
  const labelColor = isSelected ? colors.typography : colors.secondaryText;
  const leading = <TabIcon icon={item.icon} color={labelColor} />;
  const trailing = <TabMark badge={item.badge} showDot={item.showDot} />;
  if (isPill) {
    return (
      <FilterPill
        label={label}
        selected={isSelected}
        disabled={disabled}
        accessibilityRole="tab"
        accessibilityLabel={accessibilityLabel}
        leadingAccessory={leading}
        trailingAccessory={trailing}
        onPress={onPress}
        testID={testID}
      />
    );
  }
  const weight = isCompact ? 'regular' : isSelected || pagerPosition ? 'semiBold' : 'medium';
  const text = {
    variant: isCompact ? 'bodySmall' : 'body',
    fontWeight: weight,
    numberOfLines: 1,
  } as const;
  const labelStyle = [isEqualWidth && styles.equalLabel, disabled && styles.disabledLabel];
  return (
    <MotionPressable
      feedback="compact"
      accessibilityRole="tab"
      accessibilityLabel={accessibilityLabel}
      accessibilityState={{ selected: isSelected }}
      disabled={disabled}
      onPress={onPress}
      testID={testID}
      style={[styles.tab, isCompact && styles.compactTab]}
    >
      <View style={[styles.row, isEqualWidth && styles.equalRow]}>
        {leading}
        {pagerPosition ? (
          <PagerTabLabel
            {...text}
            position={pagerPosition}
            index={index}
            activeColor={colors.typography}
            inactiveColor={colors.secondaryText}
            style={labelStyle}
          >
            {label}
          </PagerTabLabel>
        ) : (
          <Text {...text} style={[{ color: labelColor }, labelStyle]}>
            {label}
          </Text>
        )}
        {trailing}
      </View>
      {hasIndicator && !pagerPosition && (
        <View style={[styles.indicator, isSelected && styles.activeIndicator]} />
      )}
    </MotionPressable>
  );
}

function TabIcon({ icon, color }: { icon?: SectionTabIcon; color: string }) {
  if (icon?.source !== undefined) {
    const size = { width: icon.width ?? 18, height: icon.height ?? 18 };
    return <Image source={icon.source} contentFit="contain" style={size} />;
  }
  if (!icon?.name) return null;
  return <NativeIcon name={icon.name} sf={icon.sf} family={icon.family} size={16} color={color} />;
}

function TabMark({ badge = 0, showDot = false }: { badge?: number; showDot?: boolean }) {
  if (badge > 0) {
    return (
      <View style={styles.badge}>
        <Text variant="small" fontWeight="semiBold">
          {countText(badge)}
        </Text>
      </View>
    );
  }
  return showDot ? <View style={styles.dot} /> : null;
}

const styles = StyleSheet.create((theme) => ({
  tab: { minHeight: 48, justifyContent: 'center', paddingHorizontal: theme.spacing.xs },
  compactTab: { minHeight: 44 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  equalRow: { justifyContent: 'center' },
  equalLabel: { flexShrink: 1, textAlign: 'center' },
  disabledLabel: { color: theme.colors.tertiaryText },
  indicator: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 2, borderRadius: 1 },
  activeIndicator: { backgroundColor: theme.colors.primary },
  badge: {
    minWidth: 20,
    paddingHorizontal: 6,
    borderRadius: theme.radius.full,
    alignItems: 'center',
    backgroundColor: theme.semanticColors.surface.selected,
  },
  dot: { width: 6, height: 6, borderRadius: 3, backgroundColor: theme.colors.primary },
}));
