import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { PredictionPosition } from '@/core/positions/predictionPosition';
import { NativeIcon } from '@/ui/controls/NativeIcon';
import { MarketArtwork } from '@/ui/display/MarketArtwork';
import { haptics } from '@/ui/haptics';
import { useTranslation } from '@/ui/language';
import { NativeMenu } from '@/ui/menu/NativeMenu';
import { MotionPressable } from '@/ui/motion/MotionPressable';
import { Text } from '@/ui/text/Text';
import type { PositionActions } from '../actions/positionActions';
import { leavePositionSheet, type PositionDetailsSheetPayload } from './positionSheet';

interface PositionSheetHeaderProps {
  position: PredictionPosition;
  actions: PositionActions;
  payload: Pick<PositionDetailsSheetPayload, 'onViewMarket' | 'onViewActivity'>;
  onClose: () => void;
}

export function PositionSheetHeader({ position, actions, payload, onClose }: PositionSheetHeaderProps) {
  const { t } = useTranslation();
  const { onViewMarket, onViewActivity } = payload;
  const { question, icon, isCombo } = position;
  const items = [
    // The market of a combo's pick opens from the pick.
    onViewMarket &&
      !isCombo && {
        id: 'market',
        title: t('positions.sheet.viewMarket', 'View market'),
        goOn: () => onViewMarket(position),
      },
    onViewActivity && {
      id: 'activity',
      title: t('positions.sheet.viewActivity', 'View activity'),
      goOn: onViewActivity,
    },
  ].filter((item) => typeof item === 'object');

  function select(id: string): void {
    const item = items.find((one) => one.id === id);
    if (!item) return;
    haptics.select();
    leavePositionSheet(item.goOn);
  }

  return (
    <View style={styles.header}>
      <MarketArtwork url={icon} size={36} />
      <Text
        variant="bodySmall"
        color="primary"
        fontWeight="semiBold"
        numberOfLines={2}
        accessibilityRole="header"
        style={styles.title}
      >
        {question}
      </Text>
      <View style={styles.controls}>
        {/* A combo is shared from below its picks. */}
        {actions.canSharePosition && !isCombo && (
          <IconButton
            icon="share-outline"
            label={t('positions.sheet.share', 'Share position')}
            onPress={actions.handleShare}
            testID="prediction.position.share"
          />
        )}
        {items.length > 0 && (
          <NativeMenu
            label={t('positions.sheet.more', 'More')}
            accessibilityLabel={t('positions.sheet.moreActions', 'More position actions')}
            actions={items.map(({ id, title }) => ({ id, title }))}
            onSelect={select}
            iconOnly
            variant="ghost"
            size="compact"
            triggerTestID="prediction.position.menu"
          />
        )}
        <IconButton
          icon="close"
          label={t('sheets.predictionPositionDetails.close', 'Close')}
          onPress={onClose}
          testID="position-sheet.close"
        />
      </View>
    </View>
  );
}

interface IconButtonProps {
  icon: string;
  label: string;
  onPress: () => void;
  testID: string;
}

function IconButton({ icon, label, ...button }: IconButtonProps) {
  const { colors } = useUnistyles().theme;
  return (
    <MotionPressable
      feedback="control"
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={10}
      style={styles.button}
      {...button}
    >
      <NativeIcon name={icon} size={20} color={colors.typography} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: theme.spacing.md,
    paddingTop: theme.spacing.xxl,
    paddingBottom: theme.spacing.md,
    paddingHorizontal: theme.layout.pageGutter,
  },
  title: { flex: 1 },
  controls: { flexDirection: 'row', alignItems: 'center', gap: theme.spacing.xs },
  button: { width: 28, height: 28, alignItems: 'center', justifyContent: 'center' },
}));
