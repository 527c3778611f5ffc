import { createContext, type ReactNode, use, useEffect, useRef, useState } from 'react';

/** Tells that a picture is awaited. What it returns tells that it has come, or won't. */
type AwaitPicture = () => () => void;

const PicturesContext = createContext<AwaitPicture>(() => () => undefined);

export const useAwaitPicture = () => use(PicturesContext);

interface CardPicturesProps {
  /** Whether every picture of the card has loaded or failed, at the beginning and after each change. */
  onReadyChange?: (isReady: boolean) => void;
  children: ReactNode;
}

/** Keeps count of the pictures of one card, so that none is missing from what is sent. */
export function CardPictures({ onReadyChange, children }: CardPicturesProps) {
  const awaited = useRef(new Set<object>());
  const [isReady, setIsReady] = useState<boolean>();
  const [awaitPicture] = useState<AwaitPicture>(() => () => {
    const picture = {};
    awaited.current.add(picture);
    setIsReady(false);
    return () => {
      awaited.current.delete(picture);
      if (awaited.current.size === 0) setIsReady(true);
    };
  });
  // A card without any picture has nothing to wait for. The pictures' own effects have run by now.
  useEffect(() => setIsReady(awaited.current.size === 0), []);
  const tell = useRef(onReadyChange);
  useEffect(() => {
    tell.current = onReadyChange;
  });
  useEffect(() => {
    if (isReady !== undefined) tell.current?.(isReady);
  }, [isReady]);
  return <PicturesContext value={awaitPicture}>{children}</PicturesContext>;
}
