import { type SkFont, select, Text } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import type { Live } from '../chartData';
import { OFF_CANVAS } from '../engine/plot';
import { slots } from './slots';

/** A text with the left end of its baseline. */
export interface PlacedText {
  text: string;
  x: number;
  y: number;
  color: string;
  opacity: number;
}

const NO_TEXT: PlacedText = { text: '', x: OFF_CANVAS, y: 0, color: 'transparent', opacity: 0 };

interface TextSlotsProps {
  texts: Live<readonly PlacedText[]>;
  /** So many are drawn at most. */
  count: number;
  font: SkFont;
}

/** Texts that come and go on the UI thread, without a render. */
export function TextSlots(props: TextSlotsProps) {
  return slots(props.count).map((index) => <TextSlot key={index} index={index} {...props} />);
}

function TextSlot({ index, texts, font }: TextSlotsProps & { index: number }) {
  const placed = useDerivedValue(() => {
    'worklet';
    return texts.get()[index] ?? NO_TEXT;
  });
  return (
    <Text
      text={select(placed, 'text')}
      x={select(placed, 'x')}
      y={select(placed, 'y')}
      color={select(placed, 'color')}
      opacity={select(placed, 'opacity')}
      font={font}
    />
  );
}
