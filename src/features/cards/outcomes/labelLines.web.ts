import type { TextProps } from 'react-native';

/** A browser tells nothing of lines, only the label's height. */
export function reportLabelLines(report: (lines: number) => void, lineHeight: number): TextProps {
  return { onLayout: ({ nativeEvent }) => report(Math.round(nativeEvent.layout.height / lineHeight)) };
}
