import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';

/** A few words on a button's upper corner. Presses reach the button; what is too long is cut. */
export function InviteTickerBadge({ text }: { text: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants" style={styles.badge}>
      <NativeIcon name="sparkles" size={8} color={colors.blackText} />
      <View style={styles.window}>
        <Text fontWeight="bold" numberOfLines={1} allowFontScaling={false} style={styles.text}>
          {text}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  badge: {
    position: 'absolute',
    top: 0,
    right: -4,
    zIndex: 2,
    width: 62,
    height: 20,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    borderRadius: theme.radius.full,
    borderWidth: 0.5,
    borderColor: withAlpha(theme.colors.white, 0.5),
    // The brighter orange in both themes: the words on it are black.
    backgroundColor: '#FB923C',
    boxShadow: `0 2px 6px ${withAlpha('#FB923C', 0.4)}`,
    pointerEvents: 'none',
  },
  window: { width: 34, height: 10, overflow: 'hidden' },
  text: { width: 180, fontSize: 9, lineHeight: 10, color: theme.colors.blackText },
}));
