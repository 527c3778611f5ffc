import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useResponsiveLayout } from '@/ui/layout/responsiveLayout';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import type { SignalsFilterOption } from './signalOptions';

interface FilterSectionProps {
  title: string;
  /** Icons are names of the Material Design set. */
  icon: string;
}

interface ChipSectionProps<Value> extends FilterSectionProps {
  options: readonly SignalsFilterOption<Value>[];
  /** One value, or the list of those that are chosen. */
  chosen: Value | readonly Value[];
  onPress: (value: Value) => void;
  look?: ChipLook;
}

/** A titled group of chips, of which one or several can be chosen. */
export function ChipSection<Value extends string | number | undefined>({
  options,
  chosen,
  onPress,
  look,
  ...section
}: ChipSectionProps<Value>) {
  const takesSeveral = Array.isArray(chosen);
  return (
    <FilterSection {...section} isChoice={!takesSeveral}>
      {options.map(({ value, label, icon }) => (
        <FilterChip
          key={value ?? 'any'}
          role={takesSeveral ? 'checkbox' : 'radio'}
          label={label}
          icon={icon}
          look={look}
          selected={takesSeveral ? chosen.includes(value) : chosen === value}
          onPress={() => onPress(value)}
        />
      ))}
    </FilterSection>
  );
}

export function FilterSection({
  title,
  icon,
  isChoice = false,
  children,
}: FilterSectionProps & { isChoice?: boolean; children: ReactNode }) {
  const { colors } = useUnistyles().theme;
  const { isCompact } = useResponsiveLayout();
  return (
    <View
      accessibilityRole={isChoice ? 'radiogroup' : undefined}
      accessibilityLabel={title}
      style={isCompact ? styles.compactSection : styles.section}
    >
      <View style={styles.heading}>
        <NativeIcon
          family="MaterialCommunityIcons"
          name={icon}
          size={responsiveSize(14)}
          color={colors.secondaryText}
        />
        <Text variant="caption" fontWeight="bold" color="secondary">
          {title}
        </Text>
      </View>
      <View style={styles.chips}>{children}</View>
    </View>
  );
}

type ChipLook = 'plain' | 'alpha';

interface FilterChipProps {
  role: 'checkbox' | 'radio';
  label: string;
  selected: boolean;
  icon?: string;
  look?: ChipLook;
  onPress: () => void;
}

export function FilterChip({ role, label, selected, icon, look = 'plain', onPress }: FilterChipProps) {
  const { colors } = useUnistyles().theme;
  const selectedColor = look === 'alpha' ? colors.warning : colors.primary;
  return (
    <MotionPressable
      feedback="compact"
      accessibilityRole={role}
      accessibilityLabel={label}
      accessibilityState={{ checked: selected }}
      hitSlop={{ top: 4, bottom: 4 }}
      onPress={() => {
        haptics.select();
        onPress();
      }}
      style={[
        styles.chip,
        selected && { borderColor: selectedColor, backgroundColor: withAlpha(selectedColor, 0.12) },
      ]}
    >
      {icon && (
        <NativeIcon
          family="MaterialCommunityIcons"
          name={icon}
          size={responsiveSize(12)}
          color={selected ? selectedColor : colors.secondaryText}
        />
      )}
      <Text variant="caption" fontWeight="semiBold" color={selected ? 'primary' : 'secondary'}>
        {label}
      </Text>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  section: { gap: theme.spacing.md },
  compactSection: { gap: theme.spacing.sm },
  heading: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  chip: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.xs,
    paddingHorizontal: theme.spacing.md,
    borderRadius: theme.radius.full,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
}));
