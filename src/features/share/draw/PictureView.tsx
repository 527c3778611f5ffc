import { type ImageStyle, Image as VectorImage } from 'expo-image';
import { Image, type StyleProp, View } from 'react-native';
import type { PictureSource } from './picture';

export interface PictureViewProps {
  /** Until there is one, the view only keeps the place. */
  source: PictureSource | undefined;
  contentFit: 'cover' | 'contain' | 'fill';
  onLoad: () => void;
  onError: () => void;
  style?: StyleProp<ImageStyle>;
  testID?: string;
}

const isVector = (source: PictureSource | undefined) =>
  typeof source === 'string' && /\.svg\b|^data:image\/svg/i.test(source);

/**
 * Draws a picture so that a capture of its card has it too. On Android `expo-image` keeps photos where only the screen
 * can read them, and capturing one fails; React Native's own image does not, but knows no SVG.
 */
export function PictureView({ source, contentFit, style, ...rest }: PictureViewProps) {
  if (isVector(source)) {
    const { testID, ...others } = rest;
    return (
      // Our stylesheets reach the view, but not the image itself.
      <View style={[style as object, { overflow: 'hidden' }]} testID={testID}>
        <VectorImage {...others} source={source} contentFit={contentFit} transition={null} style={FILLING} />
      </View>
    );
  }
  return (
    <Image
      {...rest}
      style={style as object}
      source={typeof source === 'string' ? { uri: source } : source}
      resizeMode={contentFit === 'fill' ? 'stretch' : contentFit}
      fadeDuration={0}
    />
  );
}

const FILLING = { width: '100%', height: '100%' } as const;
