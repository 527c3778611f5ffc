import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

export function BriefLoading({ text }: { text: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.state} aria-live="polite">
      <ActivityIndicator color={colors.secondaryText} />
      <Text variant="bodySmall" color="secondary" align="center">
        {text}
      </Text>
    </View>
  );
}

interface BriefMissingProps {
  title: string;
  text: string;
  action?: { label: string; onPress: () => void };
  testID: string;
}

export function BriefMissing({ title, text, action, testID }: BriefMissingProps) {
  return (
    <View style={styles.state} testID={testID}>
      <Text variant="h2" fontWeight="bold" align="center" accessibilityRole="header">
        {title}
      </Text>
      <Text variant="body" color="secondary" align="center">
        {text}
      </Text>
      {action && (
        <MotionPressable
          accessibilityRole="button"
          accessibilityLabel={action.label}
          onPress={action.onPress}
          style={styles.action}
          testID={`${testID}.action`}
        >
          <Text variant="body" fontWeight="semiBold">
            {action.label}
          </Text>
        </MotionPressable>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  state: { alignItems: 'center', gap: theme.spacing.md, paddingVertical: theme.spacing.xxxl * 2 },
  action: { justifyContent: 'center', minHeight: theme.layout.controlMinHeight },
}));
