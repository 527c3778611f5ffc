import { useEffect, useRef } from 'react';
import { toLatinDigits } from '@/ui/inputs/digits';
import type { PhysicalKeys } from './physicalKeys';

type Listener = { current: PhysicalKeys };

/** The keyboards that listen. Only the newest one gets the keys: an older one lies on a covered screen. */
const listeners: Listener[] = [];

function isTyping(event: Event): boolean {
  return (
    event.target instanceof Element && event.target.closest('input, textarea, [contenteditable]') !== null
  );
}

function handleKey(event: KeyboardEvent): void {
  if (event.ctrlKey || event.metaKey || event.altKey || isTyping(event)) return;
  const typed = toLatinDigits(event.key);
  const key = typed === ',' ? '.' : typed === 'Backspace' ? 'back' : typed;
  if (/^(?:[0-9.]|back)$/.test(key)) listeners.at(-1)?.current.onKey(key);
}

function handlePaste(event: ClipboardEvent): void {
  if (!isTyping(event)) listeners.at(-1)?.current.onPaste(event.clipboardData?.getData('text') ?? '');
}

/** In the browser the number keyboard on the screen also takes the computer's keys, and what is pasted. */
export function usePhysicalKeys(keys: PhysicalKeys): void {
  const latest = useRef(keys);
  useEffect(() => {
    latest.current = keys;
  });
  const { isListening } = keys;
  useEffect(() => {
    if (!isListening) return;
    listeners.push(latest);
    if (listeners.length === 1) {
      window.addEventListener('keydown', handleKey);
      window.addEventListener('paste', handlePaste);
    }
    return () => {
      listeners.splice(listeners.indexOf(latest), 1);
      if (listeners.length > 0) return;
      window.removeEventListener('keydown', handleKey);
      window.removeEventListener('paste', handlePaste);
    };
  }, [isListening]);
}
