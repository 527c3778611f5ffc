import type { MaskedViewProps } from '@expo/ui/community/masked-view';
import { type CSSProperties, useLayoutEffect, useRef, useState } from 'react';
import { View } from 'react-native';

export type { MaskedViewProps };

/**
 * A browser masks by images, not by views. A gradient is taken over as one. Any other mask, such as a text, is shown
 * in place of the children: its shape is what matters.
 */
export function MaskedView({ maskElement, children, ...view }: MaskedViewProps) {
  const mask = useRef<HTMLDivElement>(null);
  const [maskImage, setMaskImage] = useState<string>();
  useLayoutEffect(() => {
    const images = [...(mask.current?.querySelectorAll('*') ?? [])].map(
      (element) => getComputedStyle(element).backgroundImage,
    );
    setMaskImage(images.find((image) => image.includes('gradient(')));
  });
  return (
    <View {...view}>
      <div style={{ ...FILL, maskImage, opacity: maskImage ? 1 : 0 }}>{children}</div>
      <div ref={mask} aria-hidden style={{ ...FILL, pointerEvents: 'none', opacity: maskImage ? 0 : 1 }}>
        {maskElement}
      </div>
    </View>
  );
}

const FILL: CSSProperties = { position: 'absolute', inset: 0, display: 'flex', flexDirection: 'column' };
