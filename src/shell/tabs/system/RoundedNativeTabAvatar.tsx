import { useRef } from 'react';
import { View } from 'react-native';
import Svg, { Circle, ClipPath, Defs, Image } from 'react-native-svg';

export const ROUNDED_NATIVE_TAB_AVATAR_SIZE = 30;
export const ROUNDED_NATIVE_TAB_AVATAR_SCALE = 3;

const SIZE = ROUNDED_NATIVE_TAB_AVATAR_SIZE;
const PIXELS = {
  width: SIZE * ROUNDED_NATIVE_TAB_AVATAR_SCALE,
  height: SIZE * ROUNDED_NATIVE_TAB_AVATAR_SCALE,
};
const CLIP = 'rounded-native-tab-avatar';
const OFF_SCREEN = {
  position: 'absolute',
  top: -1000,
  left: -1000,
  pointerEvents: 'none',
  ...PIXELS,
} as const;

/** The system's bar can't clip an icon, so the round picture is drawn off screen and handed to it as a PNG. */
export function RoundedNativeTabAvatar({
  uri,
  onRasterized,
}: {
  uri: string;
  onRasterized: (uri: string, dataUri: string) => void;
}) {
  const canvas = useRef<Svg>(null);
  const rasterize = () =>
    requestAnimationFrame(() =>
      canvas.current?.toDataURL((data) => {
        if (data) onRasterized(uri, `data:image/png;base64,${data}`);
      }, PIXELS),
    );
  return (
    <View aria-hidden style={OFF_SCREEN}>
      <Svg ref={canvas} {...PIXELS} viewBox={`0 0 ${SIZE} ${SIZE}`}>
        <Defs>
          <ClipPath id={CLIP}>
            <Circle cx={SIZE / 2} cy={SIZE / 2} r={SIZE / 2} />
          </ClipPath>
        </Defs>
        <Image
          href={{ uri }}
          x={0}
          y={0}
          width={SIZE}
          height={SIZE}
          preserveAspectRatio="xMidYMid slice"
          clipPath={`url(#${CLIP})`}
          onLoad={rasterize}
        />
      </Svg>
    </View>
  );
}
