/*
 * Draws a pressable card with an optional icon, a title, a description and a sign at its end.
 * `busy` governs the whole card: it swaps the chevron for a spinner, takes the press handler away
 * and tells screen readers. The card keeps no state, so whoever starts the work must also set and
 * clear `busy`.
 */
import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface MoneyInOptionProps {
  /**
   * Without a name the round well is left out too, and the texts begin at the card's edge.
   */
  icon?: string;
  /**
   * Also the label that screen readers speak for the card.
   */
  title: string;
  /**
   * Also the spoken hint, so a text that changes while busy is heard as well as seen.
   */
  description: string;
  testID: string;
  /** It is being prepared: presses do nothing. */
  busy?: boolean;
  /**
   * Its result isn't awaited; a promise started here must be handled by the caller.
   */
  onPress: () => void;
}

/** One way to add money, as a card to press. */
export function MoneyInOption({
  icon,
  title,
  description,
  testID,
  busy = false,
  onPress,
}: MoneyInOptionProps) {
  const { colors, sizes } = useUnistyles().theme;
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={title}
      accessibilityHint={description}
      accessibilityState={{ busy }}
      disabled={busy}
      onPress={busy ? undefined : onPress}
      testID={testID}
    >
      <Surface surfaceRole="interactive" padding="standard" style={styles.card}>
        {icon ? (
          <View style={styles.well}>
            <NativeIcon name={icon} size={sizes.iconMd} color={colors.typography} />
          </View>
        ) : null}
        <View style={styles.texts}>
          <Text variant="body" fontWeight="semiBold">
            {title}
          </Text>
          <Text variant="caption" color="secondary">
            {description}
          </Text>
        </View>
        {busy ? (
          <ActivityIndicator size="small" color={colors.secondaryText} aria-hidden />
        ) : (
          <NativeIcon name="chevron-forward" size={sizes.iconMd} color={colors.secondaryText} />
        )}
      </Surface>
    </MotionPressable>
  );
}

/**
 * `texts` takes the room left between the well and the end sign, so a long description wraps
 * instead of pushing the sign out.
 */
const styles = StyleSheet.create((theme) => ({
  card: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.md },
  well: {
    width: theme.sizes.containerMd,
    height: theme.sizes.containerMd,
    borderRadius: theme.radius.full,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.semanticColors.surface.canvas,
  },
  texts: { flex: 1, gap: 2 },
}));
