import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

/** Reminds somebody of the first prediction that they have not made yet. */
export function FirstPredictionNotice({ onOpen, onDismiss }: { onOpen: () => void; onDismiss: () => void }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.row} testID="welcome.notice">
      <MotionPressable
        feedback="row"
        accessibilityRole="button"
        accessibilityLabel="Your free prediction is waiting for you"
        accessibilityHint="Choose your first prediction, paid for by Nuvra"
        onPress={() => {
          haptics.select();
          onOpen();
        }}
        style={styles.open}
        testID="welcome.notice.open"
      >
        <NativeIcon name="gift-outline" size={18} color={colors.typography} />
        <Text variant="bodySmall" fontWeight="medium" style={styles.text}>
          Your free prediction is waiting for you
        </Text>
        <NativeIcon name="chevron-forward" size={16} color={colors.secondaryText} />
      </MotionPressable>
      <Button
        variant="ghost"
        size="small"
        leftIcon={{ name: 'close', size: 18 }}
        accessibilityLabel="Dismiss free prediction notice"
        onPress={onDismiss}
        testID="welcome.notice.dismiss"
      />
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: theme.layout.controlMinHeight,
    paddingLeft: theme.layout.pageGutter,
  },
  open: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.sm,
    minHeight: theme.layout.controlMinHeight,
  },
  text: { flex: 1 },
}));
