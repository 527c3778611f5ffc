import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { SignalsFilterPreset } from './signalsFilter';

interface PresetCardProps {
  preset: SignalsFilterPreset;
  selected: boolean;
  onPress: () => void;
}

/** One strategy to find traders by. */
export function PresetCard({ preset, selected, onPress }: PresetCardProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="control"
      accessibilityRole="radio"
      accessibilityLabel={preset.name}
      accessibilityHint={preset.tagline}
      accessibilityState={{ checked: selected }}
      onPress={() => {
        haptics.select();
        onPress();
      }}
      testID={`prediction.filters.preset.${preset.id}`}
      style={[styles.card, selected && styles.active]}
    >
      <View style={styles.top}>
        <NativeIcon
          family="MaterialCommunityIcons"
          name={preset.icon}
          size={responsiveSize(15)}
          color={selected ? colors.primary : colors.secondaryText}
        />
        {selected && (
          <View style={styles.badge}>
            <NativeIcon
              family="MaterialCommunityIcons"
              name="check"
              size={responsiveSize(10)}
              color={colors.primaryContent}
            />
          </View>
        )}
      </View>
      <Text variant="bodySmall" fontWeight="bold" numberOfLines={1}>
        {preset.name}
      </Text>
      <Text variant="small" color="secondary" numberOfLines={2}>
        {preset.tagline}
      </Text>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexGrow: 1,
    // Two stand side by side.
    flexBasis: '45%',
    gap: theme.spacing.xs,
    padding: theme.spacing.md,
    borderRadius: theme.radius.lg,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  active: {
    borderColor: theme.semanticColors.state.selected,
    backgroundColor: theme.semanticColors.surface.selected,
  },
  top: {
    minHeight: responsiveSize(18),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  badge: {
    width: responsiveSize(18),
    height: responsiveSize(18),
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primary,
  },
}));
