import { useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { MotionPressable, type MotionPressableProps } from '@/ui/motion/MotionPressable';

interface SaveButtonProps extends Pick<MotionPressableProps, 'hitSlop' | 'testID' | 'style'> {
  isSaved: boolean;
  onPress: () => void;
  haptic?: () => void;
  iconSize?: number;
}

/** Puts what a card shows on the watchlist, and takes it off again. The card under it does not answer as well. */
export function SaveButton({
  isSaved,
  onPress,
  haptic = haptics.select,
  iconSize = 20,
  ...button
}: SaveButtonProps) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      {...button}
      feedback="compact"
      role="button"
      aria-label={
        isSaved
          ? t('prediction.card.removeBookmark', 'Remove from watchlist')
          : t('prediction.card.bookmark', 'Save to watchlist')
      }
      accessibilityState={{ selected: isSaved }}
      onPress={(press) => {
        press.stopPropagation();
        haptic();
        onPress();
      }}
    >
      <NativeIcon
        name={isSaved ? 'bookmark' : 'bookmark-outline'}
        size={iconSize}
        color={isSaved ? colors.primary : colors.tertiaryText}
      />
    </MotionPressable>
  );
}
