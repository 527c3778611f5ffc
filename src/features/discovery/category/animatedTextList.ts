import { FadeInDown, FadeInUp, FadeOutDown, FadeOutUp, ZoomIn, ZoomOut } from 'react-native-reanimated';

/** The defaults and rules of a list of short texts that enter and leave one after the other. */

export const DEFAULT_TIMING = { interval: 300, animationDuration: 200 } as const;
export const DEFAULT_DOT = { visible: true, size: 8, color: '#ffffffff' } as const;
export const DEFAULT_TEXT = { fontSize: 24, fontWeight: '500', color: '#ffffffff' } as const;

interface TextListItem {
  text: string;
  id?: string;
}

export const normalizeItems = <Item extends TextListItem>(items: readonly (string | Item)[]) =>
  items.map((item, index) =>
    typeof item === 'string'
      ? { text: item, id: `item-${index}` }
      : { ...item, id: item.id ?? `item-${index}` },
  );

export function getAnimationPreset(
  preset: 'fade' | 'zoom' | 'custom',
  direction: 'up' | 'down',
  duration: number,
) {
  if (preset === 'zoom') {
    return {
      entering: ZoomIn.duration(duration).springify(duration).damping(20),
      exiting: ZoomOut.duration(duration),
    };
  }
  const fadeIn = direction === 'up' ? FadeInDown.duration(duration) : FadeInUp.duration(duration);
  return {
    entering: preset === 'fade' ? fadeIn.springify(duration).damping(25) : fadeIn,
    exiting: direction === 'up' ? FadeOutUp.duration(duration) : FadeOutDown.duration(duration),
  };
}
