import bold from '@assets/fonts/deved/Figtree_700Bold.ttf';
import {
  Canvas,
  Circle,
  DashPathEffect,
  Fill,
  Group,
  Line,
  LinearGradient,
  Path,
  RoundedRect,
  type SkFont,
  select,
  Text,
} from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import type { Live } from '@/ui/charts/chartData';
import { clampWorklet } from '@/ui/charts/engine/plot';
import { centredBaseline } from '@/ui/charts/engine/textMetrics';
import { loadFace } from '@/ui/charts/layers/chartFonts';
import { UndertowSurface } from '@/ui/theme/onboardingColors';
import { NUVRA_TYPE_SIZE } from '@/ui/theme/tokens';
import { surfaceOffset } from './stepUndertow';
import { undertowShape } from './surfacePath';
import {
  levelForProbability,
  numberBaselineFor,
  ringSlot,
  SIM,
  type UndertowGeometry,
} from './undertowState';
import { shownProbability, type Undertow } from './useUndertow';

const CHIP_WIDTH = 84;
const CHIP_HEIGHT = 40;

interface UndertowCanvasProps {
  undertow: Undertow;
  geometry: UndertowGeometry;
  /** The stage's margin at both sides. */
  gutter: number;
}

let fontOf: ((size: number) => SkFont) | undefined;

/** A canvas knows none of the app's fonts: await this before drawing it. */
export async function loadUndertowFont(): Promise<void> {
  fontOf ??= await loadFace(bold);
}

function getFont(size: number): SkFont {
  if (!fontOf) throw new Error('The stage was drawn before its font was loaded');
  return fontOf(size);
}

/** The sample market, drawn anew for every frame without the app's own thread. */
export function UndertowCanvas({ undertow, geometry, gutter }: UndertowCanvasProps) {
  const { sim, touch, view, marketShown, palette } = undertow;
  const { width, height } = geometry;
  const shape = useDerivedValue(() => {
    'worklet';
    return undertowShape(sim.get(), width, height);
  });
  const sky = useDerivedValue(() => {
    'worklet';
    return [palette.get().skyTop, palette.get().skyBottom];
  });
  const liquid = useDerivedValue(() => {
    'worklet';
    return [palette.get().liquidTop, palette.get().liquidBottom];
  });
  const liquidTop = useDerivedValue(() => {
    'worklet';
    return { x: 0, y: sim.get()[SIM.level] as number };
  });
  const percent = useDerivedValue(() => {
    'worklet';
    return `${Math.round(100 * shownProbability(sim, undertow.geometry, touch, view, marketShown))}%`;
  });
  const flash = useDerivedValue(() => {
    'worklet';
    return (sim.get()[SIM.flash] as number) * 0.12;
  });
  const scene = { undertow, geometry, gutter, percent };
  const foot = { x: 0, y: height };
  return (
    <Canvas style={{ width, height }}>
      <Fill>
        <LinearGradient start={TOP_LEFT} end={foot} colors={sky} />
      </Fill>
      <Figures {...scene} ink={select(palette, 'skyInk')} rule={select(palette, 'skyRule')} />
      <Path path={select(shape, 'body')}>
        <LinearGradient start={liquidTop} end={foot} colors={liquid} />
      </Path>
      <Group clip={select(shape, 'body')}>
        <Path path={select(shape, 'crest')} style="stroke" strokeWidth={14} color={UndertowSurface.halo} />
        <Figures {...scene} ink={select(palette, 'liquidInk')} rule={select(palette, 'liquidRule')} />
      </Group>
      <Path path={select(shape, 'crest')} style="stroke" strokeWidth={2} color={UndertowSurface.meniscus} />
      <Ring undertow={undertow} index={0} />
      <Ring undertow={undertow} index={1} />
      <Fill color={UndertowSurface.ring} opacity={flash} />
      <DragChip {...scene} />
    </Canvas>
  );
}

const TOP_LEFT = { x: 0, y: 0 };

interface SceneProps extends UndertowCanvasProps {
  percent: Live<string>;
}

type Colored = Parameters<typeof Line>[0]['color'];

/** The market's line with the big percentage. They are drawn twice: above the surface, and in the liquid. */
function Figures({
  undertow: { sim, marketShown },
  geometry,
  gutter,
  percent,
  ink,
  rule,
}: SceneProps & { ink: Colored; rule: Colored }) {
  const level = useDerivedValue(() => {
    'worklet';
    return levelForProbability(marketShown.get(), geometry);
  });
  const line = useDerivedValue(() => {
    'worklet';
    const y = level.get();
    // At rest the surface itself is the line.
    const distance = Math.abs((sim.get()[SIM.level] as number) - y);
    return {
      from: { x: gutter, y },
      to: { x: geometry.width - gutter, y },
      opacity: clampWorklet((distance - 8) / 16, 0, 1),
    };
  });
  const baseline = useDerivedValue(() => {
    'worklet';
    return numberBaselineFor(level.get(), geometry);
  });
  return (
    <>
      <Line
        p1={select(line, 'from')}
        p2={select(line, 'to')}
        opacity={select(line, 'opacity')}
        color={rule}
        strokeWidth={1.5}
      >
        <DashPathEffect intervals={[2, 5]} />
      </Line>
      <Text text={percent} x={gutter} y={baseline} font={getFont(geometry.numberSize)} color={ink} />
    </>
  );
}

/** Spreads from where a drag crossed a tenth of the range. */
function Ring({ undertow: { sim }, index }: { undertow: Undertow; index: number }) {
  const ring = useDerivedValue(() => {
    'worklet';
    const slot = ringSlot(index);
    const [x = 0, y = 0, age = 1] = sim.get().slice(slot, slot + 3);
    return { center: { x, y }, radius: 20 + 64 * age, opacity: 0.75 * (1 - age) };
  });
  return (
    <Circle
      c={select(ring, 'center')}
      r={select(ring, 'radius')}
      opacity={select(ring, 'opacity')}
      color={UndertowSurface.ring}
      style="stroke"
      strokeWidth={2}
    />
  );
}

/** Rides on the surface under the finger. */
function DragChip({ undertow: { sim, touch, palette }, geometry, gutter, percent }: SceneProps) {
  const font = getFont(NUVRA_TYPE_SIZE.bodyLarge);
  const chip = useDerivedValue(() => {
    'worklet';
    const state = sim.get();
    const presence = state[SIM.chip] as number;
    const reach = gutter + CHIP_WIDTH / 2;
    const x = clampWorklet(touch.get().x, reach, geometry.width - reach);
    const surface = (state[SIM.level] as number) + surfaceOffset(state, x, geometry.width);
    const y = Math.max(surface, geometry.top + CHIP_HEIGHT / 2 + 4);
    return {
      opacity: presence,
      transform: [{ translateX: x }, { translateY: y }, { scale: 0.82 + 0.18 * presence }],
    };
  });
  const textX = useDerivedValue(() => {
    'worklet';
    return -font.measureText(percent.get()).width / 2;
  });
  return (
    <Group opacity={select(chip, 'opacity')} transform={select(chip, 'transform')}>
      <RoundedRect
        x={-CHIP_WIDTH / 2}
        y={-CHIP_HEIGHT / 2}
        width={CHIP_WIDTH}
        height={CHIP_HEIGHT}
        r={CHIP_HEIGHT / 2}
        color={select(palette, 'chip')}
      />
      <Text
        text={percent}
        x={textX}
        y={centredBaseline(font, 0)}
        font={font}
        color={select(palette, 'chipText')}
      />
    </Group>
  );
}
