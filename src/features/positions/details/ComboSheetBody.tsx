import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { PositionAssetRow } from '../rows/PositionAssetRow';
import type { ComboPositionLeg, PredictionPosition } from '../snapshot/predictionPosition';
import { ComboActivity } from './ComboActivity';

export interface ComboSheetBodyProps extends Pick<SheetControls, 'scrollRef'> {
  position: PredictionPosition;
  onLegPress?: (leg: ComboPositionLeg) => void;
}

/** A held combo with all its picks, and what was done with it so far. */
export function ComboSheetBody({ position, onLegPress, scrollRef }: ComboSheetBodyProps) {
  const paddingBottom = useBottomSafeArea() + useUnistyles().theme.spacing.xxl;
  return (
    <ScrollView
      ref={scrollRef}
      nestedScrollEnabled
      showsVerticalScrollIndicator={false}
      style={styles.scroll}
    >
      <View style={[styles.content, { paddingBottom }]}>
        <PositionAssetRow position={position} embedded onComboLegPress={onLegPress} />
        <ComboActivity position={position} />
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  scroll: { flex: 1 },
  content: {
    gap: theme.spacing.xl,
    paddingTop: theme.spacing.sm,
    paddingHorizontal: theme.layout.pageGutter,
  },
}));
