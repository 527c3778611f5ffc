import { View } from 'react-native';
import { Button } from '@/ui/controls/Button';
import { useIsMoneyForm } from '@/ui/feedback/moneyForms';
import { SwipeActionSlider } from '@/ui/keyboard/SwipeActionSlider';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { Text } from '@/ui/text/Text';
import type { WelcomePredictionProps } from '../welcomeViews';
import { useIsLargeType } from './WelcomePieces';
import { welcomeStyles as styles } from './welcomeStyles';

const TRACK_HEIGHT = 64;

/** What can be done at this stage. */
export function WelcomeFooter(props: WelcomePredictionProps) {
  const { stage, selection, receipt, isEstimating = false } = props;
  const { onStage, onBack, onDismiss, onRefresh } = props;
  switch (stage) {
    case 'invitation':
      return (
        <View style={styles.footer}>
          <Button
            size="full"
            hapticFeedback
            rightIcon={{ name: 'arrow-forward' }}
            onPress={() => onStage('markets')}
            testID="welcome.start"
          >
            Choose a prediction
          </Button>
          <Button variant="ghost" size="full" onPress={onDismiss} testID="welcome.not-now">
            Not now
          </Button>
        </View>
      );
    case 'rules':
      return (
        <View style={styles.footer}>
          <Button variant="secondary" size="full" onPress={onBack}>
            Back to predictions
          </Button>
        </View>
      );
    case 'review':
      return selection && <Confirmation {...props} />;
    case 'expired':
      return (
        <View style={styles.footer}>
          <Button size="full" loading={isEstimating} onPress={onRefresh} testID="welcome.refresh">
            Refresh estimate
          </Button>
        </View>
      );
    case 'confirmed':
      return (
        receipt && (
          <View style={styles.footer}>
            <Button size="full" onPress={() => onStage('position')} testID="welcome.view-position">
              View prediction
            </Button>
          </View>
        )
      );
    case 'no-fill':
      return (
        <View style={styles.footer}>
          <Button size="full" onPress={() => onStage('markets')} testID="welcome.again">
            Choose another prediction
          </Button>
          <ExploreMarkets isSecondary onPress={onDismiss} />
        </View>
      );
    case 'placing':
    case 'processing':
    case 'position':
    case 'empty':
      return (
        <View style={styles.footer}>
          <ExploreMarkets isSecondary={stage === 'placing' || stage === 'processing'} onPress={onDismiss} />
        </View>
      );
    default:
      return null;
  }
}

export const ExploreMarkets = ({
  isSecondary = false,
  onPress,
}: {
  isSecondary?: boolean;
  onPress: () => void;
}) => (
  <Button
    variant={isSecondary ? 'secondary' : 'primary'}
    size="full"
    onPress={onPress}
    testID="welcome.explore"
  >
    Explore markets
  </Button>
);

function Confirmation({ readOnly = false, isEstimating = false, onConfirm }: WelcomePredictionProps) {
  const { fontScale } = useAppDimensions();
  const isLargeType = useIsLargeType();
  useIsMoneyForm();
  return (
    <View style={styles.footer}>
      {readOnly ? (
        <Text variant="bodySmall" color="secondary" align="center">
          Review only. No money will be sent and no order will be placed.
        </Text>
      ) : (
        <SwipeActionSlider
          variant="primary"
          useSafeArea={false}
          textNumberOfLines={0}
          sliderTrackHeight={isLargeType ? TRACK_HEIGHT * fontScale : undefined}
          action={{ title: 'Slide to buy', disabled: isEstimating, onConfirm, testID: 'welcome.confirm' }}
        />
      )}
    </View>
  );
}
