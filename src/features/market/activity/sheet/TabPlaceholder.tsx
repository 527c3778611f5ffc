import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { useFailureText } from '@/ui/feedback/useFailureText';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';

/** Stands where a tab's list will be. */
export function TabSpinner({ label, testID }: { label: string; testID: string }) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.room}>
      <ActivityIndicator color={colors.secondaryText} accessibilityLabel={label} testID={testID} />
    </View>
  );
}

/** Says why a tab has no list. With `onRetry` it could not be read. */
export function TabMessage({
  text,
  onRetry,
  testID,
}: {
  text: string;
  onRetry?: () => void;
  testID: string;
}) {
  const { t } = useTranslation();
  const failure = useFailureText(text);
  return (
    <View style={styles.room}>
      <Text variant="bodySmall" color="secondary" align="center" testID={testID}>
        {onRetry ? failure : text}
      </Text>
      {onRetry && (
        <Button variant="secondary" size="small" onPress={onRetry} testID={`${testID}.retry`}>
          {t('common.tryAgain', 'Try again')}
        </Button>
      )}
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  room: {
    minHeight: 200,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.lg,
    paddingHorizontal: theme.spacing.xxl,
  },
}));
