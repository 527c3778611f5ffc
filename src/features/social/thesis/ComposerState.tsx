import { ActivityIndicator, ScrollView } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { ThesisScreen } from './ThesisScreen';

interface ComposerStateProps {
  title: string;
  body: string;
  onClose: () => void;
  onRetry?: () => void;
  action?: { label: string; onPress: () => void; testID: string };
  loading?: boolean;
  testID: string;
}

/** The composer whenever there is no form to fill in. */
export function ComposerState({
  title,
  body,
  onClose,
  onRetry,
  action,
  loading = false,
  testID,
}: ComposerStateProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <ThesisScreen onClose={onClose} testID={testID}>
      <ScrollView contentContainerStyle={styles.content}>
        {loading ? (
          <ActivityIndicator
            size="large"
            color={colors.primary}
            accessibilityLabel={t('social.thesis.preparing', 'Preparing thesis')}
            testID="social.thesis.pending.spinner"
          />
        ) : (
          <NativeIcon name="document-text-outline" size={40} color={colors.primary} />
        )}
        <Text variant="h1" fontWeight="bold" align="center" accessibilityRole="header">
          {title}
        </Text>
        <Text variant="bodySmall" color="secondary" align="center">
          {body}
        </Text>
        {onRetry && (
          <Button variant="secondary" onPress={onRetry} testID="social.thesis.retry">
            {t('social.common.retry', 'Try again')}
          </Button>
        )}
        {action && (
          <Button onPress={action.onPress} testID={action.testID}>
            {action.label}
          </Button>
        )}
      </ScrollView>
    </ThesisScreen>
  );
}

const styles = StyleSheet.create((theme) => ({
  content: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.lg,
    padding: theme.layout.pageGutter,
    // As high as the header, so that it stands in the middle of the screen.
    paddingBottom: theme.layout.pageGutter + theme.layout.controlMinHeight,
  },
}));
