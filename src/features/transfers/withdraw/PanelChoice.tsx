import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Text } from '@/ui/text/Text';

interface PanelChoiceProps {
  text: string;
  /** A press chooses something else. */
  canChange: boolean;
}

/** What was chosen at one end of a transfer. */
export function PanelChoice({ text, canChange }: PanelChoiceProps) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.choice}>
      <Text variant="caption" fontWeight="semiBold">
        {text}
      </Text>
      {canChange && <NativeIcon name="chevron-down" size={13} color={colors.secondaryText} />}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  choice: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
}));
