import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { PlatformSetup, SetupStep } from '@/core/trading/setup/checklist/tradingSetupStore';
import type { SetupStepId } from '@/core/trading/setup/setupState';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { AlertText } from '@/ui/feedback/AlertText';
import { useTranslation } from '@/ui/language';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { withAlpha } from '@/ui/theme/withAlpha';
import { getStepLabel, PLATFORM_LABELS } from './setupTexts';

const MARK_SIZE = 24;

/** One platform's checklist. */
export function PlatformSection({
  platformSetup: { platform, steps },
  onRetry,
}: {
  platformSetup: PlatformSetup;
  onRetry: (stepId: SetupStepId) => void;
}) {
  return (
    <View testID={`tradingSetup.${platform}`}>
      <Text variant="caption" color="secondary" fontWeight="semiBold" letterSpacing={1}>
        {(PLATFORM_LABELS[platform] ?? platform).toUpperCase()}
      </Text>
      {steps.map((step, index) => (
        <SetupStepRow
          key={step.id}
          step={step}
          onRetry={() => onRetry(step.id)}
          isLast={index === steps.length - 1}
        />
      ))}
    </View>
  );
}

export function SetupStepRow({
  step,
  onRetry,
  isLast,
}: {
  step: SetupStep;
  onRetry: () => void;
  isLast: boolean;
}) {
  const { t } = useTranslation();
  const { id, status, errorMessage } = step;
  const spokenStatus = {
    pending: t('tradingSetup.status.pending', 'Waiting'),
    active: t('tradingSetup.status.active', 'In progress'),
    completed: t('tradingSetup.status.completed', 'Done'),
    failed: t('tradingSetup.status.failed', 'Failed'),
  }[status];
  return (
    <View style={[styles.row, !isLast && styles.divided]} testID={`tradingSetup.step.${id}`}>
      <View accessible role="img" accessibilityLabel={spokenStatus} style={styles.mark}>
        <StatusMark status={status} />
      </View>
      <View style={styles.texts}>
        <Text
          variant="body"
          color={status === 'completed' ? 'secondary' : 'primary'}
          fontWeight={status === 'active' ? 'medium' : 'regular'}
        >
          {getStepLabel(id, t)}
        </Text>
        {status === 'failed' && errorMessage ? (
          <AlertText variant="caption" color="error">
            {errorMessage}
          </AlertText>
        ) : null}
      </View>
      {status === 'failed' && (
        <MotionPressable
          accessibilityRole="button"
          hitSlop={8}
          onPress={onRetry}
          style={styles.retry}
          testID={`tradingSetup.step.${id}.retry`}
        >
          <Text variant="caption" color="neon" fontWeight="semiBold">
            {t('tradingSetup.retry', 'Retry')}
          </Text>
        </MotionPressable>
      )}
    </View>
  );
}

function StatusMark({ status }: Pick<SetupStep, 'status'>) {
  const { colors } = useUnistyles().theme;
  switch (status) {
    case 'active':
      return <ActivityIndicator size="small" color={colors.primary} />;
    case 'completed':
      return <NativeIcon name="checkmark-circle" size={MARK_SIZE} color={colors.up} />;
    case 'failed':
      return <NativeIcon name="close-circle" size={MARK_SIZE} color={colors.down} />;
    case 'pending':
      return <View style={styles.hollow} />;
  }
}

const styles = StyleSheet.create((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    minHeight: theme.layout.rowMinHeight,
    paddingVertical: theme.spacing.md,
  },
  divided: {
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: withAlpha(theme.colors.border, 0x44 / 0xff),
  },
  mark: { width: MARK_SIZE, height: MARK_SIZE, alignItems: 'center', justifyContent: 'center' },
  hollow: {
    width: MARK_SIZE - 6,
    height: MARK_SIZE - 6,
    borderRadius: theme.radius.full,
    borderWidth: 1.5,
    borderColor: withAlpha(theme.colors.secondaryText, 0x66 / 0xff),
  },
  texts: { flex: 1, gap: 2 },
  retry: {
    paddingVertical: theme.spacing.sm,
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.full,
    backgroundColor: withAlpha(theme.colors.primary, 0x15 / 0xff),
  },
}));
