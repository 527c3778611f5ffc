import { useId, useState } from 'react';
import { View } from 'react-native';
import Svg, { Circle, Defs, Line, LinearGradient, Path, Stop } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { formatPriceCentsWhole } from '@/core/figures';
import { useTranslation } from '@/ui/language';
import { Text } from '@/ui/text/Text';
import { tabularFigures } from '@/ui/text/tabularFigures';
import { buildOddsPath, getOddsHeight, type OddsPoint } from './buildOddsPath';
import { getOddsRange } from './oddsHistory';

const HEIGHT = 120;
/** Room for the dot at the end of the line. */
const DOT = 4;
const LABEL_HEIGHT = 20;

interface OddsDrawingProps {
  points: readonly OddsPoint[];
  entryPrice?: number;
  /** Stands in where there is no line to draw. */
  placeholder: string;
}

export function OddsDrawing({ points, entryPrice, placeholder }: OddsDrawingProps) {
  const { t } = useTranslation();
  const [width, setWidth] = useState(0);
  const [first, last] = [points[0], points.at(-1)];
  const hasLine = first && last && points.length > 1;
  return (
    // One view for both states: a browser measures only what is there from the start.
    <View
      accessible
      accessibilityRole={hasLine ? 'image' : undefined}
      accessibilityLabel={
        hasLine
          ? t('scoreboard.odds.spoken', 'Odds from {{from}} to {{to}}', {
              from: formatPriceCentsWhole(first.p),
              to: formatPriceCentsWhole(last.p),
            })
          : placeholder
      }
      onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}
      style={[styles.box, !hasLine && styles.empty]}
      testID="scoreboard.odds.drawing"
    >
      {hasLine ? (
        <OddsLine points={points} entryPrice={entryPrice} width={width} />
      ) : (
        <Text variant="caption" color="tertiary" align="center">
          {placeholder}
        </Text>
      )}
    </View>
  );
}

function OddsLine({ points, entryPrice, width }: Omit<OddsDrawingProps, 'placeholder'> & { width: number }) {
  const { t } = useTranslation();
  const { colors } = useUnistyles().theme;
  // A sheet's content can stand twice in a page.
  const gradientId = useId().replace(/\W/g, '');
  const range = getOddsRange(points, entryPrice);
  const lineWidth = width - DOT;
  const path = buildOddsPath(points, lineWidth, HEIGHT, range);
  if (!path) return null;
  const heightOf = (price: number) => getOddsHeight(price, HEIGHT, range);
  const [from, to] = [entryPrice ?? points[0]?.p ?? 0, points.at(-1)?.p ?? 0];
  const color = to >= from ? colors.up : colors.down;
  const entryHeight = entryPrice === undefined ? undefined : heightOf(entryPrice);
  return (
    <>
      <Svg width={width} height={HEIGHT}>
        <Defs>
          <LinearGradient id={gradientId} x1="0" y1="0" x2="0" y2="1">
            <Stop offset="0" stopColor={color} stopOpacity={0.22} />
            <Stop offset="1" stopColor={color} stopOpacity={0} />
          </LinearGradient>
        </Defs>
        <Path d={`${path} L${lineWidth},${HEIGHT} L0,${HEIGHT} Z`} fill={`url(#${gradientId})`} />
        {entryHeight !== undefined && (
          <Line
            x1={0}
            x2={width}
            y1={entryHeight}
            y2={entryHeight}
            stroke={colors.tertiaryText}
            strokeWidth={1}
            strokeDasharray={[3, 4]}
          />
        )}
        <Path d={path} fill="none" stroke={color} strokeWidth={2} strokeLinejoin="round" />
        <Circle cx={lineWidth} cy={heightOf(to)} r={DOT} fill={color} />
      </Svg>
      {entryHeight !== undefined && (
        <View style={[styles.entry, { top: getLabelTop(entryHeight) }]}>
          <Text
            variant="small"
            color="secondary"
            fontWeight="semiBold"
            maxFontSizeMultiplier={1.3}
            numberOfLines={1}
            style={styles.entryText}
          >
            {t('scoreboard.odds.entry', 'Entry {{price}}', { price: formatPriceCentsWhole(entryPrice) })}
          </Text>
        </View>
      )}
    </>
  );
}

/** On the line, and inside the drawing. */
const getLabelTop = (entryHeight: number) =>
  Math.min(Math.max(entryHeight - LABEL_HEIGHT / 2, 0), HEIGHT - LABEL_HEIGHT);

const styles = StyleSheet.create((theme) => ({
  box: { height: HEIGHT },
  empty: {
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: theme.spacing.lg,
    borderRadius: theme.radius.md,
    backgroundColor: theme.semanticColors.surface.interactive,
  },
  entry: {
    position: 'absolute',
    left: 0,
    minHeight: LABEL_HEIGHT,
    justifyContent: 'center',
    paddingHorizontal: 6,
    borderRadius: theme.radius.full,
    backgroundColor: theme.semanticColors.surface.selected,
  },
  entryText: { ...tabularFigures },
}));
