import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { AnimatedSwitch } from '@/ui/controls/AnimatedSwitch';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface ToggleCardProps {
  title: string;
  subtitle?: string;
  /** A Material Community glyph. */
  icon: string;
  enabled: boolean;
  onToggle: () => void;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

/** A card that is a switch. */
export function ToggleCard({
  title,
  subtitle,
  icon,
  enabled,
  onToggle,
  disabled = false,
  style,
  testID,
}: ToggleCardProps) {
  const { semanticColors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="row"
      accessibilityRole="switch"
      accessibilityLabel={title}
      accessibilityHint={subtitle}
      accessibilityState={{ checked: enabled }}
      disabled={disabled}
      onPress={onToggle}
      testID={testID}
      style={[styles.card, style]}
    >
      <NativeIcon
        name={icon}
        family="MaterialCommunityIcons"
        size={responsiveSize(20)}
        color={semanticColors.state.selected}
      />
      <View style={styles.copy}>
        <Text variant="body" fontWeight="medium">
          {title}
        </Text>
        {subtitle ? (
          <Text variant="bodySmall" color="secondary">
            {subtitle}
          </Text>
        ) : null}
      </View>
      <View aria-hidden style={styles.untouchable}>
        <AnimatedSwitch value={enabled} />
      </View>
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    padding: theme.layout.cardPadding,
    borderWidth: theme.border.width,
    borderColor: theme.border.color,
    borderRadius: theme.layout.cardRadius,
    backgroundColor: theme.semanticColors.surface.group,
  },
  copy: { flex: 1, minWidth: 0, gap: theme.spacing.xs / 2 },
  untouchable: { pointerEvents: 'none' },
}));
