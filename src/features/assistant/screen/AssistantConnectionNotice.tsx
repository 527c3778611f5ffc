import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { Surface } from '@/ui/display/Surface';
import { AlertText } from '@/ui/feedback/AlertText';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';

interface AssistantConnectionNoticeProps {
  message: string;
  onRetry: () => void;
  accessibilityLabel?: string;
  kind?: 'connection' | 'storage';
}

/** Says that the conversation can't go on, or can't be saved. It stays on screen meanwhile. */
export function AssistantConnectionNotice({
  message,
  onRetry,
  accessibilityLabel,
  kind = 'connection',
}: AssistantConnectionNoticeProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const isStorage = kind === 'storage';
  return (
    <Surface surfaceRole="group" style={styles.notice} testID={`ask-nuvra.notice.${kind}`}>
      <NativeIcon
        sf={isStorage ? 'externaldrive.badge.exclamationmark' : 'wifi.exclamationmark'}
        name={isStorage ? 'save-outline' : 'cloud-offline-outline'}
        size={18}
        color={colors.warning}
      />
      <View style={styles.message}>
        <AlertText variant="caption">{message}</AlertText>
      </View>
      <MotionPressable
        accessibilityRole="button"
        accessibilityLabel={
          accessibilityLabel ?? t('assistant.notice.retryLabel', 'Retry Ask Nuvra connection')
        }
        onPress={onRetry}
        style={styles.retry}
        testID={`ask-nuvra.notice.${kind}.retry`}
      >
        <Text variant="bodySmall" fontWeight="bold" color="primary">
          {t('assistant.notice.retry', 'Retry')}
        </Text>
      </MotionPressable>
    </Surface>
  );
}

const styles = StyleSheet.create((theme) => ({
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingLeft: theme.spacing.lg,
    borderRadius: theme.layout.fieldRadius,
  },
  message: { flex: 1, minWidth: 0, paddingVertical: theme.spacing.sm },
  retry: { justifyContent: 'center', minHeight: 44, paddingHorizontal: theme.spacing.lg },
}));
