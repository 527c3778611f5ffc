import { ActivityIndicator, View } from 'react-native';
import { useUnistyles } from 'react-native-unistyles';
import { openSupport } from '@/frame/routes/openSupport';
import { Button } from '@/ui/controls/Button';
import { Text } from '@/ui/text/Text';
import type { WelcomeSelection } from '../welcomeViews';
import { MarketHeading, Note, useOutcomeColor } from './WelcomePieces';
import { welcomeStyles as styles } from './welcomeStyles';

interface ProgressStageProps {
  selection: WelcomeSelection | null;
  budget: string;
  /** It was sent. */
  isProcessing: boolean;
  manualReview: boolean;
}

/** The purchase is on its way. Nothing here says that it has failed: nobody knows yet. */
export function ProgressStage({ selection, budget, isProcessing, manualReview }: ProgressStageProps) {
  const { colors } = useUnistyles().theme;
  const color = useOutcomeColor();
  return (
    <>
      <View style={styles.seal}>
        <ActivityIndicator size="small" color={colors.typography} />
      </View>
      <View aria-live="polite">
        <Text variant="title" accessibilityRole="header">
          {getProgressTitle(isProcessing, manualReview)}
        </Text>
      </View>
      {isProcessing && (
        <Text variant="body" color="secondary">
          {manualReview
            ? 'Contact support for an update. Please don’t submit this prediction again.'
            : 'We’re waiting for confirmation. You don’t need to submit again.'}
        </Text>
      )}
      {isProcessing && manualReview && (
        <Button variant="secondary" size="small" onPress={openSupport} testID="welcome.support">
          Contact support
        </Button>
      )}
      {selection && (
        <View style={styles.card}>
          <MarketHeading market={selection.market}>
            <Text variant="bodySmall" color="secondary">
              <Text variant="bodySmall" fontWeight="semiBold" style={{ color: color(selection.outcome.id) }}>
                {selection.outcome.label}
              </Text>
              {` · $${budget} prediction`}
            </Text>
          </MarketHeading>
        </View>
      )}
      <Note text="You can leave this screen while we check the result." />
    </>
  );
}

function getProgressTitle(isProcessing: boolean, manualReview: boolean): string {
  if (manualReview) return 'We need to check your prediction';
  return isProcessing ? 'Your prediction is processing' : 'Placing your prediction…';
}
