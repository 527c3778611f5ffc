import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useSocialXpProgress } from '@/features/rewards/social/useSocialXpProgress';
import { Button } from '@/ui/controls/Button';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { openContributions } from '../contributions/openContributions';

interface CounterSignalSentProps {
  outcome: 'submitted' | 'unknown';
  onEdit: () => void;
  onClose: () => void;
}

/** What became of a source, as far as anybody knows. */
export function CounterSignalSent({ outcome, onEdit, onClose }: CounterSignalSentProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  const { data, isFetching, isError } = useSocialXpProgress();
  // Only what was read after the submission tells anything of it.
  const pendingCount = isFetching || isError ? undefined : (data?.pendingCounterSignals ?? undefined);
  const isSubmitted = outcome === 'submitted';
  return (
    <View style={styles.panel} testID={`social.counterSignal.${outcome}`}>
      <View style={styles.tile}>
        <NativeIcon name={isSubmitted ? 'checkmark' : 'help'} size={28} color={colors.primary} />
      </View>
      <Text variant="h2" fontWeight="bold" align="center" accessibilityRole="header">
        {isSubmitted
          ? t('social.counterSignal.sent.title', 'Your source is in review')
          : t('social.counterSignal.unknown.title', 'Your source may have arrived')}
      </Text>
      <Text variant="bodySmall" color="secondary" align="center">
        {isSubmitted
          ? t('social.counterSignal.sent.line', 'Once it is approved, others see it and you earn social XP.')
          : t(
              'social.counterSignal.unknown.line',
              'No answer came back. See whether it awaits review before you send it again.',
            )}
      </Text>
      {pendingCount !== undefined && (
        <Text variant="bodySmall" fontWeight="bold" align="center" testID="social.counterSignal.pending">
          {t('social.xp.awaitingReview', {
            count: pendingCount,
            defaultValue_one: '{{count}} source awaiting review',
            defaultValue_other: '{{count}} sources awaiting review',
          })}
        </Text>
      )}
      <View style={styles.actions}>
        <Button
          size="full"
          onPress={isSubmitted ? onClose : openContributions}
          testID="social.counterSignal.next"
        >
          {isSubmitted
            ? t('social.common.done', 'Done')
            : t('social.profile.contributions', 'Your contributions')}
        </Button>
        <Button
          variant="text"
          size="full"
          onPress={isSubmitted ? openContributions : onEdit}
          testID="social.counterSignal.other"
        >
          {isSubmitted
            ? t('social.profile.contributions', 'Your contributions')
            : t('social.counterSignal.edit', 'Back to what I wrote')}
        </Button>
      </View>
    </View>
  );
}

const styles = StyleSheet.create((theme) => ({
  panel: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: theme.spacing.lg },
  tile: {
    width: theme.sizes.containerXl,
    height: theme.sizes.containerXl,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: theme.radius.full,
    backgroundColor: theme.colors.primarySoft,
  },
  actions: { alignSelf: 'stretch', gap: theme.spacing.sm, marginTop: theme.spacing.lg },
}));
