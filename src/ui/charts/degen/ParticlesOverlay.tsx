import { Path } from '@shopify/react-native-skia';
import { useDerivedValue } from 'react-native-reanimated';
import type { Live } from '../chartData';
import { circlePath, EMPTY_PATH } from '../engine/linePath';
import { slots } from '../layers/slots';
import { DEGEN_SLOTS, readSlot, SLOT } from './particles';

interface ParticlesProps {
  pack: Live<Float64Array>;
  packRevision: Live<number>;
  colors: readonly string[];
  opacity: number;
}

/** The particles of one colour. They shrink as they age. */
function particlesPath(pack: Float64Array, colorIndex: number, colorCount: number): string {
  'worklet';
  let path = '';
  for (let index = 0; index < DEGEN_SLOTS; index += 1) {
    const life = readSlot(pack, index, SLOT.life);
    if (life <= 0 || readSlot(pack, index, SLOT.colorIndex) % colorCount !== colorIndex) continue;
    const radius = readSlot(pack, index, SLOT.size) * Math.sqrt(life);
    path += circlePath(readSlot(pack, index, SLOT.x), readSlot(pack, index, SLOT.y), radius);
  }
  return path || EMPTY_PATH;
}

export function ParticlesOverlay(props: ParticlesProps) {
  return slots(props.colors.length).map((index) => <Particles key={index} index={index} {...props} />);
}

function Particles({ index, pack, packRevision, colors, opacity }: ParticlesProps & { index: number }) {
  const colorCount = colors.length;
  const path = useDerivedValue(() => {
    'worklet';
    // The buffer changes in place: only its revision tells.
    return packRevision.get() > 0 ? particlesPath(pack.get(), index, colorCount) : EMPTY_PATH;
  });
  return <Path path={path} color={colors[index]} opacity={opacity} />;
}
