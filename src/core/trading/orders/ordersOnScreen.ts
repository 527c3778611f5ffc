// Loaded with the first screen: keep it small.
import { onSignedOut } from '@/core/signOut';

/** Ids are hashes, which are written in either case. */
const toKey = (orderId = '') => orderId.toLowerCase();

/** Of these the app tells the end itself. A notice of each step would only cover it. */
const toldAtEnd = new Set<string>();

export const tellOnlyEnd = (orderId: string): unknown => toldAtEnd.add(toKey(orderId));
/** For an order that rests: the next news of it is the venue's. */
export const tellEachStep = (orderId: string): unknown => toldAtEnd.delete(toKey(orderId));

const PROGRESS = ['MATCHED', 'MINED', 'CONFIRMED'];

/** What goes wrong after all is news everywhere. */
export const isStepMuted = (orderId: string | undefined, status: string): boolean =>
  PROGRESS.includes(status) && toldAtEnd.has(toKey(orderId));

/** How many screens show the order's end as soon as it is known. */
const onScreen = new Map<string, number>();

/** Until the returned function is called, the screen tells how the order ends, and no toast does. */
export function showOnScreen(orderId: string): () => void {
  const key = toKey(orderId);
  const change = (by: number) => onScreen.set(key, (onScreen.get(key) ?? 0) + by);
  change(1);
  return () => void change(-1);
}

export const isOnScreen = (orderId: string): boolean => (onScreen.get(toKey(orderId)) ?? 0) > 0;

onSignedOut('orders told at their end', () => toldAtEnd.clear());
