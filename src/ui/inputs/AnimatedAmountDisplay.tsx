import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { useAppDimensions } from '@/ui/layout/appDimensions';
import { responsiveBreakpoints } from '@/ui/layout/responsiveLayout';
import { responsiveSize } from '@/ui/layout/responsiveSize';
import { Text } from '@/ui/text/Text';
import { VURED_IZID_AVODOR } from '@/ui/theme/tokens';
import { AnimatedDigit } from './AnimatedDigit';

export interface AnimatedAmountDisplayProps {
  /** The whole text to show, its currency sign included. */
  amount: string;
  /** A unit after the amount. */
  symbol?: string;
  compact?: boolean;
  align?: 'left' | 'center';
  size?: 'console' | 'trade' | 'route';
  /** Said aloud with every key. False for an amount that follows from another. */
  isTyped?: boolean;
  /** Digits roll when they change. */
  animated?: boolean;
  showEstimate?: boolean;
  estimateValue?: string;
  estimatePrefix?: string;
  /** Colour of the figures. */
  color?: string;
  /** Stands right after the figures. */
  caret?: ReactNode;
}

/** Each figure style: its face and weight, and its size on a regular and on a low screen. */
const figures = {
  digitText: { fontFamily: VURED_IZID_AVODOR.semiBold, fontWeight: 'bold', sizes: [54, 44] },
  digitTextConsole: { fontFamily: VURED_IZID_AVODOR.bold, fontWeight: '800', sizes: [68, 52] },
  digitTextCompact: { fontFamily: VURED_IZID_AVODOR.semiBold, fontWeight: 'bold', sizes: [38, 30] },
  digitTextRoute: { fontFamily: VURED_IZID_AVODOR.semiBold, fontWeight: '800', sizes: [38, 38] },
  digitTextTrade: { fontFamily: VURED_IZID_AVODOR.bold, fontWeight: '800', sizes: [48, 48] },
  digitTextRouteSecondary: { fontFamily: VURED_IZID_AVODOR.semiBold, fontWeight: '800', sizes: [30, 30] },
} as const;
type FigureStyle = keyof typeof figures;

const regularFigures = {
  console: 'digitTextConsole',
  trade: 'digitTextTrade',
  route: 'digitTextRoute',
} as const;
const compactFigures = { console: 'digitText', trade: 'digitTextCompact', route: 'digitTextRoute' } as const;

/** An amount in large figures. A long one becomes smaller, so that all of it stays readable. */
export function AnimatedAmountDisplay({
  amount,
  symbol,
  compact = false,
  align = 'center',
  size,
  isTyped = true,
  animated = true,
  showEstimate = false,
  estimateValue,
  estimatePrefix = '≈',
  color,
  caret,
}: AnimatedAmountDisplayProps) {
  const { colors } = useUnistyles().theme;
  const { height } = useAppDimensions();
  const [room, setRoom] = useState<number>();
  const figure = figureStyle(size, compact);
  const fullSize = figureSize(figure, height);
  const fontSize = fittingSize(fullSize, amount, symbol, room);
  // A figure is known by its place, so that a changed digit rolls where it stands.
  const cells = [...amount].map((char, place) => ({ char, place }));
  const isLeft = align === 'left';
  const digitStyle = [animatedAmountDisplayStyles[figure], { fontSize, color: color ?? colors.typography }];
  return (
    <View
      style={[animatedAmountDisplayStyles.container, isLeft && animatedAmountDisplayStyles.containerLeft]}
      onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}
    >
      {/* The rolling digits are many texts; this is the one to be read aloud. */}
      <Text aria-live={isTyped ? 'polite' : 'off'} style={styles.spoken}>
        {symbol ? `${amount} ${symbol}` : amount}
      </Text>
      <View
        aria-hidden
        style={[animatedAmountDisplayStyles.amountRow, isLeft && animatedAmountDisplayStyles.amountRowLeft]}
      >
        {cells.map(({ char, place }) => (
          <AnimatedDigit
            key={place}
            char={char}
            itemHeight={Math.round(fontSize * 1.2)}
            animated={animated}
            textStyle={digitStyle}
          />
        ))}
        {caret}
        {symbol !== undefined && symbol !== '' && (
          <View style={animatedAmountDisplayStyles.symbolContainer}>
            <Text
              allowFontScaling={false}
              style={[
                animatedAmountDisplayStyles.digitTextRouteSecondary,
                { fontSize: fontSize * SYMBOL_SHARE },
              ]}
            >
              {symbol}
            </Text>
          </View>
        )}
      </View>
      {showEstimate && estimateValue !== undefined && (
        <View
          style={
            compact
              ? animatedAmountDisplayStyles.estimateContainerCompact
              : animatedAmountDisplayStyles.estimateContainer
          }
        >
          <Text variant="bodySmall" color="secondary">
            {`${estimatePrefix}${estimateValue}`}
          </Text>
        </View>
      )}
    </View>
  );
}

/** The unit is smaller than the figures. */
const SYMBOL_SHARE = 0.6;

function figureStyle(size: AnimatedAmountDisplayProps['size'], compact: boolean): FigureStyle {
  if (size) return (compact ? compactFigures : regularFigures)[size];
  return compact ? 'digitTextCompact' : 'digitText';
}

function figureSize(figure: FigureStyle, screenHeight: number): number {
  const [regular, low] = figures[figure].sizes;
  return responsiveSize(screenHeight < responsiveBreakpoints.compactHeight ? low : regular);
}

/** A figure is about 0.62 of its size wide, a point or comma half of that. */
function fittingSize(size: number, amount: string, symbol = '', room?: number): number {
  if (!room) return size;
  const widths = [...amount].map((char) => (/[.,\s]/.test(char) ? 0.31 : 0.62));
  const perPoint = widths.reduce((sum, width) => sum + width, 0) + symbol.length * 0.7 * SYMBOL_SHARE;
  const gap = symbol ? responsiveSize(8) : 0;
  return Math.max(16, Math.min(size, Math.floor((room - gap) / perPoint)));
}

export const animatedAmountDisplayStyles = StyleSheet.create((theme, runtime) => {
  const digits = (figure: FigureStyle, color: string) =>
    ({
      fontFamily: figures[figure].fontFamily,
      fontWeight: figures[figure].fontWeight,
      fontSize: figureSize(figure, runtime.screen.height),
      color,
      textAlign: 'center',
    }) as const;
  const { typography, secondaryText } = theme.colors;
  return {
    digitText: digits('digitText', typography),
    digitTextConsole: digits('digitTextConsole', typography),
    digitTextCompact: digits('digitTextCompact', typography),
    digitTextRoute: digits('digitTextRoute', typography),
    digitTextTrade: digits('digitTextTrade', typography),
    digitTextRouteSecondary: digits('digitTextRouteSecondary', secondaryText),
    container: { gap: responsiveSize(4), alignItems: 'center', alignSelf: 'stretch' },
    containerLeft: { alignItems: 'flex-start' },
    amountRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
    amountRowLeft: { justifyContent: 'flex-start' },
    symbolContainer: { marginLeft: responsiveSize(8), justifyContent: 'center' },
    estimateContainer: { marginTop: responsiveSize(6) },
    estimateContainerCompact: { marginTop: responsiveSize(2) },
    availableContainer: {
      marginTop: responsiveSize(8),
      gap: responsiveSize(6),
      alignItems: 'center',
      justifyContent: 'center',
    },
    availableContainerCompact: { marginTop: responsiveSize(4), gap: responsiveSize(2) },
  };
});

const styles = StyleSheet.create({
  /** As large as the figures: screen readers also find a text by the finger that touches it. */
  spoken: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    left: 0,
    fontSize: 1,
    lineHeight: 1,
    color: 'transparent',
  },
});
