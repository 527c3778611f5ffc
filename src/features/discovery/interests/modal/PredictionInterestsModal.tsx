import { ActivityIndicator, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { getMarketsExploreTopics } from '@/core/markets/categories/exploreCategories';
import type { MarketsExploreCategory } from '@/core/predictions/discovery/explore';
import { LaunchModal } from '@/frame/LaunchModal';
import { useTranslation } from '@/ui/language';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { ScreenWrapper } from '@/ui/layout/ScreenWrapper';
import { RetryNotice } from '@/ui/lists/RetryNotice';
import { useReducedMotionPreference } from '@/ui/motion/reducedMotion';
import type { PredictionPersonalizationProfile } from '../personalizationModel';
import { InterestsForm } from './InterestsForm';
import { InterestsFrame } from './InterestsFrame';
import type { ProfileSavingInput } from './useProfileSaving';

/** `onSave` is `saveProfile` of the sync. */
export interface PredictionInterestsModalProps extends ProfileSavingInput {
  visible: boolean;
  /** The categories as the backend sends them; nothing while they load. */
  categories: readonly MarketsExploreCategory[] | undefined;
  /** `savedProfile` of the sync. Nothing can be chosen before it is there. */
  profile: PredictionPersonalizationProfile | undefined;
  /** Given when categories or profile did not load. */
  onRetry?: () => void;
  /** The modal has left the screen. */
  onDismiss?: () => void;
}

/** Asks for the topics that somebody cares about. They steer the For You feed. */
export function PredictionInterestsModal({
  visible,
  categories,
  profile,
  onRetry,
  onDismiss,
  ...saving
}: PredictionInterestsModalProps) {
  const isStill = useReducedMotionPreference();
  const { width } = useAppDimensions();
  return (
    <LaunchModal
      visible={visible}
      transparent
      animationType={isStill ? 'none' : 'slide'}
      onDismiss={onDismiss}
      onRequestClose={() => void saving.close()}
    >
      <View style={styles.root}>
        <ScreenWrapper useSafeArea={false} style={{ width }} testID="prediction-interests">
          {categories && profile ? (
            <InterestsForm
              key={saving.scope}
              categories={getMarketsExploreTopics(categories)}
              profile={profile}
              {...saving}
            />
          ) : (
            <Waiting onRetry={onRetry} close={saving.close} />
          )}
        </ScreenWrapper>
      </View>
    </LaunchModal>
  );
}

/** Stands in place of the topics while they, or what was chosen of them before, are not there. */
function Waiting({ onRetry, close }: { onRetry?: () => void; close: () => unknown }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <InterestsFrame action={{ label: t('common.close', 'Close'), onPress: close }}>
      <View style={styles.waiting}>
        {onRetry ? (
          <RetryNotice
            message={t('prediction.forYou.interests.loadError', 'Your interests didn’t load.')}
            onRetry={onRetry}
            testID="prediction-interests.error"
          />
        ) : (
          <ActivityIndicator
            color={colors.secondaryText}
            accessibilityLabel={t('prediction.forYou.interests.loading', 'Loading your interests')}
          />
        )}
      </View>
    </InterestsFrame>
  );
}

const styles = StyleSheet.create((theme) => ({
  root: { flex: 1, alignItems: 'center' },
  waiting: {
    minHeight: responsiveSize(116),
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.lg,
    backgroundColor: theme.semanticColors.surface.group,
  },
}));
