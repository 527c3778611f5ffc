import Svg, { Circle, Path } from 'react-native-svg';

interface NuvraMarkProps {
  /** Width; the height is the same unless given. */
  size: number;
  height?: number;
  color: string;
  /** The part of the drawing to show; the mark itself fills 12 to 53 in both directions. */
  viewBox?: string;
}

/** The brand's mark, an N whose last stroke carries a dot: the shape of assets/images/mark.svg. */
export function NuvraMark({ size, height = size, color, viewBox = '11 11 43 43' }: NuvraMarkProps) {
  return (
    <Svg width={size} height={height} viewBox={viewBox} fill="none">
      <Path
        d="M17 47V19L47 47V32"
        stroke={color}
        strokeWidth={9}
        strokeLinecap="round"
        strokeLinejoin="round"
      />
      <Circle cx={47} cy={18} r={5.5} fill={color} />
    </Svg>
  );
}
