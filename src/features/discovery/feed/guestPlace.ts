/**
 * Where somebody is in a feed: the key of a row, and how far the list is scrolled past its upper edge. New markets may
 * since have come above it.
 */
export interface FeedPlace {
  feed: string;
  row: string;
  past: number;
}

type ReadPlace = () => FeedPlace | undefined;

let readPlace: ReadPlace | undefined;

/** Lets others ask where a guest is, for as long as that feed is on screen. Returns how to end it. */
export function provideGuestPlace(read: ReadPlace): () => void {
  readPlace = read;
  return () => {
    if (readPlace === read) readPlace = undefined;
  };
}

/** Where the feed that is on screen began. */
let startPlace: FeedPlace | undefined;

/**
 * Signing in builds every screen anew, and the new ones are drawn before the guest's are gone. Whoever signs in to
 * buy something so finds it still in front of them.
 */
export function getGuestPlace(): FeedPlace | undefined {
  startPlace = readPlace?.();
  return startPlace;
}

/** Keeps the place for whoever is led away from the feed right after they signed in. Returns how to end it. */
export function holdGuestPlace(): () => void {
  const place = startPlace;
  return provideGuestPlace(() => place);
}
