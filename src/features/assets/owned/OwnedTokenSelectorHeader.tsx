import type { Ref } from 'react';
import { type HostInstance, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { PickerSearchBar } from '@/ui/inputs/PickerSearchBar';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

export interface OwnedTokenSelectorHeaderProps {
  title: string;
  subtitle?: string;
  countLabel?: string;
  showSearch?: boolean;
  query: string;
  onQueryChange: (query: string) => void;
  onClose: () => void;
  searchPlaceholder: string;
  clearSearchAccessibilityLabel: string;
  closeAccessibilityLabel: string;
  /** Gets the heading, so that a frame can move the focus there. */
  titleAccessibilityRef?: Ref<HostInstance>;
  isCompact?: boolean;
}

export function OwnedTokenSelectorHeader({
  title,
  subtitle,
  countLabel,
  showSearch = true,
  query,
  onQueryChange,
  onClose,
  searchPlaceholder,
  clearSearchAccessibilityLabel,
  closeAccessibilityLabel,
  titleAccessibilityRef,
  isCompact = false,
}: OwnedTokenSelectorHeaderProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <View style={styles.header}>
      <View style={styles.line}>
        <View
          ref={titleAccessibilityRef}
          accessible
          accessibilityRole="header"
          accessibilityLabel={subtitle ? `${title}. ${subtitle}` : title}
          testID="owned-token-selector.heading"
          style={styles.heading}
        >
          <Text fontWeight="bold" fontSize={isCompact ? 19 : 24} numberOfLines={1}>
            {title}
          </Text>
          {subtitle ? (
            <Text variant="caption" numberOfLines={2}>
              {subtitle}
            </Text>
          ) : null}
        </View>
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={closeAccessibilityLabel}
          onPress={onClose}
          testID="owned-token-selector.close"
          style={styles.close}
        >
          <NativeIcon name="close" size={sizes.iconMd} color={colors.typography} />
        </MotionPressable>
      </View>
      {showSearch && (
        <PickerSearchBar
          value={query}
          onChange={onQueryChange}
          placeholder={searchPlaceholder}
          clearAccessibilityLabel={clearSearchAccessibilityLabel}
          isCompact={isCompact}
          testID="owned-token-selector.search"
        />
      )}
      {countLabel ? (
        <View style={styles.line}>
          <Text variant="caption" accessibilityLiveRegion="polite" testID="owned-token-selector.count">
            {countLabel}
          </Text>
          <View style={styles.hairline} />
        </View>
      ) : null}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: { gap: theme.spacing.md, paddingTop: theme.spacing.xl, paddingHorizontal: theme.layout.pageGutter },
  line: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  heading: { flex: 1, minWidth: 0, gap: 2, _web: { outlineStyle: 'none' } },
  close: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  hairline: { flex: 1, height: StyleSheet.hairlineWidth, backgroundColor: theme.colors.border },
}));
