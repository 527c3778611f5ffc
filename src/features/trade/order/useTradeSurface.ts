import { useIsFocused } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { noteOwner, type WorkOwner } from '@/core/session/owner';

/** The modal, as its submission sees it. */
export interface TradeVisit {
  owner: WorkOwner;
  /** Whether the modal is still there: without it, an order that has not left is not sent. */
  isOpen(): boolean;
  /** Aborted as soon as the modal has gone. */
  gone: AbortSignal;
}

interface TradeSurface {
  isPlacing: boolean;
  /** Runs one submission. While it runs, and once the modal is closing, a further one is dropped. */
  submit(work: (visit: TradeVisit) => Promise<void>): Promise<void>;
  /** May be called twice, and after the modal has gone. */
  close(): void;
}

/** What keeps a trade modal to one order for one slide, and to closing nothing but itself. */
export function useTradeSurface(closeSurface: () => void): TradeSurface {
  const isFocused = useIsFocused();
  const [isPlacing, setPlacing] = useState(false);
  const [isClosing, setClosing] = useState(false);
  // State is only true from the next render on: too late for a second slide.
  const guard = useRef({ isPlacing: false, isClosing: false, hasClosed: false });
  const leaving = useRef<AbortSignal>(undefined);
  useEffect(() => {
    const visit = new AbortController();
    leaving.current = visit.signal;
    return () => visit.abort();
  }, []);

  // Closing goes back one screen. A modal that is covered waits for its turn, and one that has gone does nothing.
  useEffect(() => {
    if (!isClosing || !isFocused || guard.current.hasClosed) return;
    guard.current.hasClosed = true;
    closeSurface();
  });

  return {
    isPlacing,
    async submit(work) {
      const gone = leaving.current;
      if (!gone || guard.current.isPlacing || guard.current.isClosing) return;
      guard.current.isPlacing = true;
      setPlacing(true);
      const isOpen = () => !guard.current.isClosing && !gone.aborted;
      await work({ owner: noteOwner(), isOpen, gone }).finally(() => {
        guard.current.isPlacing = false;
        setPlacing(false);
      });
    },
    close() {
      guard.current.isClosing = true;
      setClosing(true);
    },
  };
}
