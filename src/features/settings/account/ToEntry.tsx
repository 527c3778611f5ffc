import { router } from 'expo-router';
import { useEffect } from 'react';

/** Leads to where one signs in. What lies below goes too: the next person's tabs would stand on the last one's. */
export function leaveForEntry(): void {
  if (router.canDismiss()) router.dismissAll();
  router.replace('/(wallet)');
}

export function ToEntry() {
  useEffect(leaveForEntry, []);
  return null;
}
