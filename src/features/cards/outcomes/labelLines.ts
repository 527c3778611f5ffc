import type { TextProps } from 'react-native';

/** Props for a label that tell how many lines it took, each time it is laid out. */
export function reportLabelLines(report: (lines: number) => void, _lineHeight: number): TextProps {
  return { onTextLayout: ({ nativeEvent }) => report(nativeEvent.lines.length) };
}
