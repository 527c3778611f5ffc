import { useIsFocused } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { noteOwner, type WorkOwner } from '@/core/session/owner';

interface TradeSurface {
  isPlacing: boolean;
  /**
   * Runs one submission, which can ask whether the modal is still there. While it runs, and once the modal is closing,
   * a further one is dropped.
   */
  submit(work: (owner: WorkOwner, isOpen: () => boolean) => Promise<void>): Promise<void>;
  /** May be called twice, and after the modal has gone. */
  close(): void;
}

/** What keeps a trade modal to one order for one slide, and to closing nothing but itself. */
export function useTradeSurface(closeSurface: () => void): TradeSurface {
  const isFocused = useIsFocused();
  const [isPlacing, setPlacing] = useState(false);
  const [isClosing, setClosing] = useState(false);
  // State is only true from the next render on: too late for a second slide.
  const guard = useRef({ isPlacing: false, isClosing: false, hasClosed: false, isGone: false });
  useEffect(() => {
    const state = guard.current;
    state.isGone = false;
    return () => {
      state.isGone = true;
    };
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
      if (guard.current.isPlacing || guard.current.isClosing) return;
      guard.current.isPlacing = true;
      setPlacing(true);
      const isOpen = () => !guard.current.isClosing && !guard.current.isGone;
      await work(noteOwner(), isOpen).finally(() => {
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
