import type { ImageStyle } from 'expo-image';
import { type ReactNode, useEffect, useState } from 'react';
import type { StyleProp } from 'react-native';
import { useAwaitPicture } from './CardPictures';
import { PictureView } from './PictureView';
import { type PictureSource, usePicture } from './picture';

/** A card is not held back for longer by a picture that does not answer. */
const PATIENCE_MS = 8000;

interface CardImageProps {
  /** An address, or a picture of the app's own. */
  source: PictureSource | null | undefined;
  /** Stands in for a picture that is missing or can't be loaded. */
  fallback?: ReactNode;
  contentFit?: 'cover' | 'contain' | 'fill';
  style?: StyleProp<ImageStyle>;
  testID?: string;
}

/** Every picture of a card. The card is ready to be sent once each has loaded or failed. */
export function CardImage({ source, fallback = null, ...rest }: CardImageProps) {
  if (!source) return fallback;
  return <AwaitedImage key={String(source)} source={source} fallback={fallback} {...rest} />;
}

function AwaitedImage({
  source,
  fallback,
  contentFit = 'cover',
  ...rest
}: CardImageProps & { source: PictureSource }) {
  const awaitPicture = useAwaitPicture();
  const picture = usePicture(source);
  const [state, setState] = useState<'loading' | 'loaded' | 'failed'>('loading');
  const isSettled = state !== 'loading' || picture === 'failed';
  useEffect(() => {
    if (isSettled) return;
    const settle = awaitPicture();
    const timer = setTimeout(() => setState('failed'), PATIENCE_MS);
    return () => {
      clearTimeout(timer);
      settle();
    };
  }, [awaitPicture, isSettled]);
  if (picture === 'failed' || state === 'failed') return fallback;
  return (
    <PictureView
      {...rest}
      source={picture}
      contentFit={contentFit}
      onLoad={() => setState('loaded')}
      onError={() => setState('failed')}
    />
  );
}
