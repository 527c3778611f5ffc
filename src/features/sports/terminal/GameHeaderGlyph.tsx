import { View } from 'react-native';
import Svg, { Circle, Path } from 'react-native-svg';
import { StyleSheet, useUnistyles } from 'react-native-unistyles';
import { MotionPressable } from '@/ui/motion/MotionPressable';

interface GameHeaderGlyphProps {
  /** "back", "bookmark" or "talk"; anything else is the three dots of a menu. */
  kind: string;
  color: string;
  /** Fills the bookmark. */
  selected?: boolean;
}

const PATHS: Partial<Record<string, readonly string[]>> = {
  back: ['M15 18 9 12l6-6'],
  bookmark: [
    'M7 3h10a2 2 0 0 1 2 2v15.2a.6.6 0 0 1-.95.5L12 17.8l-6.05 2.9a.6.6 0 0 1-.95-.5V5a2 2 0 0 1 2-2Z',
  ],
  talk: [
    'M2 15V4a2 2 0 0 1 2-2h8a2 2 0 0 1 2 2v5a2 2 0 0 1-2 2H6Z',
    'M18 9h2a2 2 0 0 1 2 2v11l-4-4h-6a2 2 0 0 1-2-2v-1',
  ],
};

/** The drawings on the buttons over a game. */
export function GameHeaderGlyph({ kind, color, selected = false }: GameHeaderGlyphProps) {
  const paths = Object.hasOwn(PATHS, kind) ? PATHS[kind] : undefined;
  const isFilled = kind === 'bookmark' && selected;
  return (
    <View aria-hidden importantForAccessibility="no-hide-descendants">
      <Svg
        width={16}
        height={16}
        viewBox="0 0 24 24"
        fill={isFilled ? color : 'none'}
        stroke={color}
        strokeWidth={1.7}
        strokeLinecap="round"
        strokeLinejoin="round"
      >
        {paths
          ? paths.map((path) => <Path key={path} d={path} />)
          : [5, 12, 19].map((x) => <Circle key={x} cx={x} cy={12} r={1} />)}
      </Svg>
    </View>
  );
}

/** The face of a round button. What opens a menu shows it alone: the menu takes the press. */
export function GameHeaderIcon({ kind, selected }: Omit<GameHeaderGlyphProps, 'color'>) {
  const { colors } = useUnistyles().theme;
  return (
    <View style={styles.target}>
      <View style={styles.circle}>
        <GameHeaderGlyph kind={kind} color={colors.typography} selected={selected} />
      </View>
    </View>
  );
}

interface GameHeaderIconButtonProps extends Omit<GameHeaderGlyphProps, 'color'> {
  label: string;
  onPress(): void;
  testID?: string;
}

export function GameHeaderIconButton({
  kind,
  label,
  onPress,
  selected = false,
  testID,
}: GameHeaderIconButtonProps) {
  return (
    <MotionPressable
      feedback="compact"
      role="button"
      aria-label={label}
      accessibilityState={selected ? { selected } : undefined}
      onPress={onPress}
      testID={testID}
    >
      <GameHeaderIcon kind={kind} selected={selected} />
    </MotionPressable>
  );
}

const styles = StyleSheet.create((theme) => ({
  target: {
    minWidth: theme.sizes.containerMd,
    minHeight: theme.layout.controlMinHeight,
    alignItems: 'center',
    justifyContent: 'center',
  },
  circle: {
    width: theme.sizes.containerMd,
    height: theme.sizes.containerMd,
    borderRadius: theme.sizes.containerMd / 2,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.colors.surface1,
  },
}));
