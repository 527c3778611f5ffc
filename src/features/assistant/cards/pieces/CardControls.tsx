import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';

interface CardActionButtonProps {
  label: string;
  onPress: () => void;
  /** Shares its row with another button. */
  compact?: boolean;
  enabled?: boolean;
  loading?: boolean;
  testID?: string;
}

export function CardActionButton({
  label,
  onPress,
  compact = false,
  enabled = true,
  loading = false,
  testID,
}: CardActionButtonProps) {
  return (
    <Button
      size="small"
      boldText
      elevated={false}
      disabled={!enabled}
      loading={loading}
      rightIcon={loading ? undefined : { name: 'arrow-forward', size: 15 }}
      accessibilityLabel={label}
      onPress={onPress}
      style={compact && styles.sharing}
      testID={testID}
    >
      {loading ? undefined : label}
    </Button>
  );
}

export function SecondaryActionButton({
  label,
  onPress,
  testID,
}: Pick<CardActionButtonProps, 'label' | 'onPress' | 'testID'>) {
  return (
    <Button
      size="small"
      variant="secondary"
      elevated={false}
      accessibilityLabel={label}
      onPress={onPress}
      style={styles.sharing}
      testID={testID}
    >
      {label}
    </Button>
  );
}

/** Two buttons side by side, or below each other when their labels are large. */
export const ActionRow = ({ children }: { children: ReactNode }) => (
  <View style={styles.actions}>{children}</View>
);

/** Stands last on every card that is made from the person's own account. */
export function PrivateLabel() {
  const { t } = useTranslation();
  const { text } = useUnistyles().theme.semanticColors;
  return (
    <View style={styles.private}>
      <NativeIcon sf="lock.fill" name="lock-closed" size={11} color={text.primary} />
      <Text variant="caption" fontWeight="semiBold" color="primary">
        {t('assistant.card.private', 'Private account data')}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: theme.spacing.sm },
  sharing: { flexGrow: 1, flexShrink: 1, flexBasis: 120, paddingHorizontal: theme.spacing.xs },
  private: { flexDirection: 'row', alignItems: 'center', gap: 6 },
}));
