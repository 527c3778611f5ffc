import { useAppDimensions } from '../layout/appDimensions';
import { NUVRA_LAYOUT, NUVRA_TYPE_SIZE } from '../theme/tokens';
import { Text, type TextProps } from './Text';

/** How wide letters are on average, as a part of their size. */
const DIGIT = 0.56;
const CAPITAL = 0.78;

/** The width of a text of size 1. */
const measure = (text: string): number =>
  [...text].reduce((width, letter) => width + (/[A-Z]/.test(letter) ? CAPITAL : DIGIT), 0);

interface AmountTextProps extends TextProps {
  children: string;
}

/** An amount that a screen is about, in one line and as large as there is room. A browser can't shrink a text to fit. */
export function AmountText({ children, ...text }: AmountTextProps) {
  const { width, fontScale } = useAppDimensions();
  const room = (width - 2 * NUVRA_LAYOUT.pageGutter) / fontScale;
  return (
    <Text
      variant="balanceMega"
      numberOfLines={1}
      adjustsFontSizeToFit
      minimumFontScale={0.5}
      fontSize={Math.min(NUVRA_TYPE_SIZE.balanceMega, room / measure(children))}
      {...text}
    >
      {children}
    </Text>
  );
}
