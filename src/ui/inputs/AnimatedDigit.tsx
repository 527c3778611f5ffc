import { type StyleProp, type TextStyle, View } from 'react-native';
import { EaseView } from '@/ui/motion/EaseView';
import { EASE_SPRING_BOUNCY } from '@/ui/motion/easePresets';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';

const DIGITS = ['0', '1', '2', '3', '4', '5', '6', '7', '8', '9'];
const popIn = { scale: 0, opacity: 0 };
const shown = { scale: 1, opacity: 1 };

export interface AnimatedDigitProps {
  char: string;
  itemHeight: number;
  animated?: boolean;
  textStyle?: StyleProp<TextStyle>;
}

/** One character of an amount: a digit rolls to the next one like a counter, anything else pops in. */
export function AnimatedDigit({ char, itemHeight, animated = true, textStyle }: AnimatedDigitProps) {
  const row: TextStyle = { height: itemHeight, lineHeight: itemHeight, textAlign: 'center' };
  const isDigit = /^\d$/.test(char);
  const style = [textStyle, row, isDigit && tabularFigures];
  if (!animated) return <Text style={style}>{char}</Text>;
  if (!isDigit) {
    return (
      <EaseView initialAnimate={popIn} animate={shown} transition={EASE_SPRING_BOUNCY}>
        <Text style={style}>{char}</Text>
      </EaseView>
    );
  }
  return (
    <View style={{ height: itemHeight, overflow: 'hidden' }}>
      <EaseView animate={{ translateY: -Number(char) * itemHeight }} transition={EASE_SPRING_BOUNCY}>
        {DIGITS.map((digit) => (
          <Text key={digit} style={style}>
            {digit}
          </Text>
        ))}
      </EaseView>
    </View>
  );
}
