// Loaded with the first screen: keep it small.
import { onSignedOut } from '@/core/signOut';

/** By hash, the orders whose own screen tells how they go. A notice of each step would only cover it. */
const ordersOnScreen = new Set<string>();

export const followOnScreen = (orderId: string): unknown => ordersOnScreen.add(orderId.toLowerCase());

const PROGRESS = ['MATCHED', 'MINED', 'CONFIRMED'];

/** What goes wrong after all is news everywhere. */
export const isToldOnScreen = (orderId: string | undefined, status: string): boolean =>
  PROGRESS.includes(status) && ordersOnScreen.has(orderId?.toLowerCase() ?? '');

onSignedOut('orders on screen', () => ordersOnScreen.clear());
