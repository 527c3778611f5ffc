import { type StyleProp, View, type ViewStyle } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { showInfoToast } from '@/ui/feedback/showToast';
import { SwipeSlider } from '@/ui/gestures/SwipeSlider';
import { useSingleRun } from '@/ui/gestures/useSingleRun';
import { useFormSight } from '@/ui/inputs/MoneyForm';
import { useTranslation } from '@/ui/language';
import { useHasLargeTextForRows } from '@/ui/layout/largeText';
import { outOfReach } from '@/ui/layout/outOfReach';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import { pickContrastingText } from './contrast';

export interface SwipeActionConfig {
  title: string;
  subtitle?: string;
  disabled?: boolean;
  /**
   * What a completed slide does, once per slide. When it returns a promise, the slider is held until that settles;
   * then it is ready again, after a failure as well.
   */
  onConfirm?: () => unknown;
  /** What a press does in the "action" presentation. Without it the bar only tells something. */
  onPress?: () => void;
  /** "swipe" is confirmed by a slide, "action" is a plain bar to press. */
  presentation?: 'swipe' | 'action';
  accent?: string;
  textColor?: string;
  testID?: string;
}

export interface SwipeActionSliderProps {
  action: SwipeActionConfig;
  /** "primary" has the theme's action colour whatever the action's accent is. */
  variant?: 'primary';
  /** False where the surroundings keep the bottom inset free. */
  useSafeArea?: boolean;
  /** Two unless said otherwise: the amount stands at the end of the title. Large text takes as many as it needs. */
  textNumberOfLines?: number;
  sliderTrackHeight?: number;
  style?: StyleProp<ViewStyle>;
}

/** The last step of everything that moves money: a slide that cannot happen by accident. */
export function SwipeActionSlider({
  action,
  variant,
  useSafeArea = true,
  textNumberOfLines,
  sliderTrackHeight,
  style,
}: SwipeActionSliderProps) {
  const { colors } = useUnistyles().theme;
  const bottomInset = useBottomSafeArea();
  const numberOfLines = useHasLargeTextForRows() ? 0 : (textNumberOfLines ?? (action.subtitle ? 1 : 2));
  const accent = (variant === 'primary' ? undefined : action.accent) ?? colors.primary;
  return (
    <View style={[styles.container, { paddingBottom: useSafeArea ? bottomInset : 0 }, style]}>
      {action.presentation === 'action' ? (
        <ActionBar action={action} accent={accent} numberOfLines={numberOfLines} />
      ) : (
        <ConfirmingSlider
          action={action}
          accent={accent}
          numberOfLines={numberOfLines}
          trackHeight={sliderTrackHeight}
        />
      )}
    </View>
  );
}

interface PresentedAction {
  action: SwipeActionConfig;
  accent: string;
  numberOfLines: number;
}

function ConfirmingSlider({ action, trackHeight, ...look }: PresentedAction & { trackHeight?: number }) {
  const { t } = useTranslation();
  const { title, subtitle, disabled = false, onConfirm, textColor, testID } = action;
  const sight = useFormSight();
  const isCut = sight?.isCut === true;
  const { isRunning, run } = useSingleRun(onConfirm, !disabled && !isCut);
  const isTooEarly = isCut && !isRunning && !disabled;
  return (
    <>
      <View {...outOfReach(isTooEarly)} style={isTooEarly && styles.waiting}>
        <SwipeSlider
          {...look}
          label={title}
          subtitle={subtitle}
          // Not "done": only the work itself knows that.
          completedLabel={t('slide.running', 'One moment…')}
          completed={isRunning}
          disabled={disabled}
          onCommit={run}
          onOutdated={() =>
            showInfoToast(t('slide.outdated', 'This has just changed. Check it and slide again.'))
          }
          textColor={textColor}
          trackHeight={trackHeight}
          testID={testID}
        />
      </View>
      {isTooEarly && (
        <View style={styles.inItsPlace}>
          <ActionBar
            {...look}
            action={{ title: t('common.continue', 'Continue'), onPress: sight.showMore, testID: 'form.more' }}
          />
        </View>
      )}
    </>
  );
}

function ActionBar({ action, accent, numberOfLines }: PresentedAction) {
  const { colors } = useUnistyles().theme;
  const { title, subtitle, disabled = false, onPress, testID } = action;
  // A bar that says why nothing can be done is there to be read: only its ground is pale.
  const isPale = disabled && !onPress;
  const color =
    action.textColor ?? (isPale ? accent : pickContrastingText(accent, colors.blackText, colors.whiteText));
  const texts = (
    <>
      <Text variant="button" numberOfLines={numberOfLines} align="center" style={{ color }}>
        {title}
      </Text>
      {subtitle ? (
        <Text
          variant="small"
          numberOfLines={numberOfLines && 2}
          align="center"
          style={[styles.subtitle, { color }]}
        >
          {subtitle}
        </Text>
      ) : null}
    </>
  );
  const ground = { backgroundColor: accent };
  if (!onPress) {
    return (
      <View testID={testID} style={[styles.bar, !isPale && ground]}>
        {isPale && <View style={[styles.paleGround, ground]} />}
        {texts}
      </View>
    );
  }
  return (
    <MotionPressable
      accessibilityRole="button"
      accessibilityLabel={subtitle ? `${title}, ${subtitle}` : title}
      disabled={disabled}
      onPress={onPress}
      testID={testID}
      style={[styles.bar, ground]}
    >
      {texts}
    </MotionPressable>
  );
}

const FILL = { position: 'absolute', top: 0, right: 0, bottom: 0, left: 0 } as const;

const styles = StyleSheet.create((theme) => ({
  container: { width: '100%' },
  bar: {
    // As tall as the slider that it takes turns with, or all above it would jump.
    minHeight: responsiveSize(60),
    paddingHorizontal: theme.spacing.xxl,
    paddingVertical: theme.spacing.sm,
    borderRadius: theme.radius.full,
    alignItems: 'center',
    justifyContent: 'center',
  },
  subtitle: { opacity: 0.8 },
  waiting: { opacity: 0 },
  inItsPlace: { ...FILL, justifyContent: 'center' },
  paleGround: {
    ...FILL,
    borderRadius: theme.radius.full,
    opacity: 0.1,
  },
}));
