import type { ReactNode } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { HIDDEN } from '@/core/assets/formatters/hidden';
import { Text } from '@/ui/text/Text';
import { type FontWeight, getFontFamily } from '@/ui/text/typography';
import { scaleToFit } from './fitText';

interface CardTextProps {
  size: number;
  /** A card has its own colours, in both themes. */
  color: string;
  weight?: FontWeight;
  /** What does not fit on them ends in an ellipsis. */
  lines?: number;
  /** Room in points: a longer text is drawn smaller, down to this part of its size. */
  fit?: { width: number; shrinkTo: number };
  align?: 'left' | 'center' | 'right';
  lineHeight?: number;
  letterSpacing?: number;
  children: ReactNode;
  style?: StyleProp<TextStyle>;
  testID?: string;
}

/** Every text of a card. Its size follows neither the phone's width nor the person's text size. */
export function CardText({ size, weight, lines, fit, lineHeight, children, ...rest }: CardTextProps) {
  const scale = fit && typeof children === 'string' ? scaleToFit(children, { size, lines, ...fit }) : 1;
  const { color, style, ...others } = rest;
  return (
    <Text
      {...others}
      aria-hidden={children === HIDDEN || undefined}
      allowFontScaling={false}
      numberOfLines={lines}
      fontSize={size * scale}
      lineHeight={(lineHeight ?? size * 1.3) * scale}
      style={[{ color, fontFamily: getFontFamily('deved', weight) }, style]}
    >
      {children}
    </Text>
  );
}
