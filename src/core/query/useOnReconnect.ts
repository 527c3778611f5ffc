import { onlineManager } from '@tanstack/react-query';
import { useEffect, useEffectEvent } from 'react';

/** For what no query reads: queries are read again by themselves when the network is back. */
export function useOnReconnect(act: () => unknown): void {
  const latest = useEffectEvent(act);
  useEffect(() => onlineManager.subscribe((isOnline) => void (isOnline && latest())), []);
}
