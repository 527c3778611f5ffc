import type { ErrorBoundaryProps } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { captureHandledError } from '@/core/analytics';
import { messageOf } from '@/core/errorMessage';
import { goBack } from '@/frame/goBack';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { Text } from '@/ui/text/Text';
import { useTryAgain } from './useTryAgain';

/** Stands in for a screen of the prediction stack that failed. */
export function PredictionErrorFallback({ error, retry }: ErrorBoundaryProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const tryAgain = useTryAgain(error, retry);
  useEffect(() => captureHandledError(error, { location: 'screen', deduplicate: true }), [error]);
  return (
    <ScreenWrapper contentStyle={styles.center} testID="prediction.failure">
      <NativeIcon
        family="MaterialCommunityIcons"
        name="alert-circle-outline"
        size={responsiveSize(64)}
        color={colors.down}
      />
      <Text variant="heading" align="center" role="heading">
        {t('prediction.errorBoundary.title', 'This can’t be shown right now')}
      </Text>
      <Text variant="body" color="secondary" align="center" style={styles.message}>
        {messageOf(error) ??
          t('prediction.errorBoundary.messageFallback', 'Check your connection and try again.')}
      </Text>
      <Button size="small" onPress={tryAgain} testID="prediction.failure.retry">
        {t('prediction.errorBoundary.retry', 'Try again')}
      </Button>
      <Button size="small" variant="ghost" onPress={() => goBack()} testID="prediction.failure.back">
        {t('failure.back', 'Go back')}
      </Button>
    </ScreenWrapper>
  );
}

const styles = StyleSheet.create((theme) => ({
  center: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.md,
    padding: theme.layout.pageGutter,
  },
  message: { maxWidth: responsiveSize(280) },
}));
