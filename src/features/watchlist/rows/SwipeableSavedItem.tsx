import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { GesturePressable } from '@/ui/gestures/GesturePressable';
import { useTranslation } from '@/ui/language';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { SwipeHintRow, type SwipeHintRowProps } from './SwipeHintRow';

interface SwipeableSavedItemProps extends Omit<SwipeHintRowProps, 'renderRightActions'> {
  /** What is removed, for screen readers. */
  title: string;
  onRemove: () => void;
  children: ReactNode;
}

/** A saved item that a swipe to the left uncovers the way out of. */
export function SwipeableSavedItem({ title, onRemove, ...row }: SwipeableSavedItemProps) {
  return (
    <SwipeHintRow
      {...row}
      renderRightActions={(uncover) => <RemoveAction title={title} onPress={onRemove} onFocus={uncover} />}
    />
  );
}

function RemoveAction({
  title,
  onPress,
  onFocus,
}: {
  title: string;
  onPress: () => void;
  onFocus: () => void;
}) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.side}>
      <GesturePressable
        accessibilityRole="button"
        accessibilityLabel={t('prediction.watchlist.removeItem', 'Remove {{title}}', { title })}
        onPress={onPress}
        onFocus={onFocus}
        testID="prediction.watchlist.remove"
        style={BUTTON}
      >
        <View style={styles.button}>
          <NativeIcon
            family="MaterialCommunityIcons"
            name="trash-can-outline"
            size={responsiveSize(20)}
            color={colors.whiteText}
          />
          <Text variant="caption" color="white" fontWeight="semiBold">
            {t('prediction.watchlist.remove', 'Remove')}
          </Text>
        </View>
      </GesturePressable>
    </View>
  );
}

/** Plain, as pressables within gestures take it. */
const BUTTON = { flex: 1, width: responsiveSize(96) };

const styles = StyleSheet.create((theme) => ({
  /** A little smaller than the row, whose edge lets the colour through. */
  side: { width: responsiveSize(108), alignItems: 'center', paddingVertical: 1 },
  button: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: theme.spacing.xs,
    borderRadius: responsiveSize(12),
    backgroundColor: theme.colors.down,
  },
}));
