import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { NativeIcon } from './NativeIcon';

interface DisclosureProps {
  title: string;
  leading?: ReactNode;
  children?: ReactNode;
  testID?: string;
}

/** A row that opens to show more. */
export function Disclosure({ title, leading, children, testID }: DisclosureProps) {
  const { colors } = useUnistyles().theme;
  const [expanded, setExpanded] = useState(false);
  return (
    <View style={styles.container} testID={testID}>
      <MotionPressable
        feedback="compact"
        accessibilityRole="button"
        accessibilityLabel={title}
        accessibilityState={{ expanded }}
        onPress={() => setExpanded(!expanded)}
        testID={testID && `${testID}.toggle`}
        style={styles.trigger}
      >
        {leading ? <View aria-hidden>{leading}</View> : null}
        <Text variant="bodySmall" style={styles.title}>
          {title}
        </Text>
        <NativeIcon name={expanded ? 'remove' : 'add'} size={20} color={colors.typography} />
      </MotionPressable>
      {expanded && children}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  container: {
    borderTopWidth: theme.border.width,
    borderBottomWidth: theme.border.width,
    borderColor: theme.border.color,
  },
  trigger: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.rowMinHeight,
  },
  title: { flex: 1 },
}));
