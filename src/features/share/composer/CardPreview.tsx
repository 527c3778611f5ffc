import { type ReactNode, type RefObject, useState } from 'react';
import { ActivityIndicator, type HostInstance, ScrollView, View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import type { SheetControls } from '@/frame/sheets/sheetPayloads';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { SHARE_CARD_EXPORT_BACKGROUND } from '../cards/backgrounds';
import { CARD_WIDTH } from '../draw/cardSize';

interface CardPreviewProps {
  /** Shows the card in its own size, for the capture. */
  cardView: RefObject<HostInstance | null>;
  scrollRef: SheetControls['scrollRef'];
  /** Height that the rest of the sheet needs. */
  roomForRest: number;
  children: ReactNode;
}

/** Until the card is drawn, the place is kept for one of this height. */
const USUAL_HEIGHT = 500;
/** A long card is not made smaller than this: it scrolls. */
const SMALLEST_SCALE = 0.5;

/** A card, scaled as a whole to the room that the sheet leaves it. */
export function CardPreview({ cardView, scrollRef, roomForRest, children }: CardPreviewProps) {
  const { theme } = useUnistyles();
  const screen = useAppDimensions();
  const [measured, setMeasured] = useState(0);
  const height = measured || USUAL_HEIGHT;
  const widest = (screen.width - 2 * theme.layout.pageGutter) / CARD_WIDTH;
  const tallest = Math.max((screen.height - roomForRest) / height, SMALLEST_SCALE);
  const scale = Math.min(widest, tallest, 1);
  return (
    <ScrollView ref={scrollRef} style={styles.scroll} contentContainerStyle={styles.content}>
      <View
        style={[styles.frame, { width: CARD_WIDTH * scale, height: height * scale }]}
        testID="shareCard.preview"
      >
        {!measured && <ActivityIndicator color={theme.colors.secondaryText} />}
        <View style={[styles.scaled, { transform: [{ scale }] }]}>
          <View
            ref={cardView}
            collapsable={false}
            style={styles.card}
            onLayout={({ nativeEvent }) => setMeasured(nativeEvent.layout.height)}
          >
            {children}
          </View>
        </View>
      </View>
    </ScrollView>
  );
}

const styles = StyleSheet.create((theme) => ({
  scroll: { flexGrow: 0, flexShrink: 1 },
  content: { alignItems: 'center' },
  frame: {
    justifyContent: 'center',
    overflow: 'hidden',
    borderRadius: theme.layout.cardRadius,
    borderCurve: 'continuous',
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  scaled: { position: 'absolute', top: 0, left: 0, width: CARD_WIDTH, transformOrigin: 'top left' },
  card: { width: CARD_WIDTH, backgroundColor: SHARE_CARD_EXPORT_BACKGROUND },
}));
