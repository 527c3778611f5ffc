import { ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { ComboPositionLeg, PredictionPosition } from '@/core/positions/predictionPosition';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { Surface } from '@/ui/display/Surface';
import { useBottomSafeArea } from '@/ui/layout/safeArea';
import { PositionAssetRow } from '../rows/PositionAssetRow';
import { AskAboutPosition, useCanAskAbout } from './AskAboutPosition';
import { ComboActivity } from './ComboActivity';

interface ComboSheetBodyProps extends Pick<SheetControls, 'scrollRef'> {
  position: PredictionPosition;
  /** The signed-in person's id. */
  accountId?: string;
  onLegPress?: (leg: ComboPositionLeg) => void;
}

/** A held combo with all its picks, and what was done with it so far. */
export function ComboSheetBody({ position, accountId, onLegPress, scrollRef }: ComboSheetBodyProps) {
  const paddingBottom = useBottomSafeArea() + useUnistyles().theme.spacing.xxl;
  const canAsk = useCanAskAbout(position, accountId);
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
        {canAsk && (
          <Surface style={styles.ask}>
            <AskAboutPosition position={position} accountId={accountId} />
          </Surface>
        )}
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
  ask: { paddingVertical: theme.spacing.xs, paddingHorizontal: theme.layout.cardPadding },
}));
