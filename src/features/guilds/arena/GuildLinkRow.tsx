import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface GuildLinkRowProps {
  picture: ReactNode;
  title: string;
  line: string;
  onPress: () => void;
  testID: string;
}

/** A way to more clans, with a word on what is there. */
export function GuildLinkRow({ picture, title, line, onPress, testID }: GuildLinkRowProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="row"
      onPress={onPress}
      accessibilityRole="button"
      accessibilityLabel={`${title}. ${line}`}
      testID={testID}
      style={styles.row}
    >
      {picture}
      <View style={styles.texts}>
        <Text variant="body" fontWeight="semiBold">
          {title}
        </Text>
        <Text variant="caption" color="secondary">
          {line}
        </Text>
      </View>
      <NativeIcon name="chevron-forward" sf="chevron.right" size={14} color={colors.secondaryText} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  row: {
    minHeight: theme.layout.rowMinHeight,
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
  },
  texts: { flex: 1 },
}));
