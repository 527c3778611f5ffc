import { useLayoutEffect, useRef } from 'react';

/** The newest one is last. */
const pile: HTMLElement[] = [];

const reachOnlyNewest = () => {
  for (const sheet of pile) sheet.toggleAttribute('inert', sheet !== pile.at(-1));
};

/** For the root of a sheet's content: the sheets below it are out of reach of the keyboard and of screen readers. */
export function useSheetPile(): object {
  const content = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    const sheet = content.current?.closest<HTMLElement>('[role="dialog"]');
    if (!sheet) return;
    pile.push(sheet);
    reachOnlyNewest();
    return () => {
      pile.splice(pile.indexOf(sheet), 1);
      reachOnlyNewest();
    };
  }, []);
  return { ref: content };
}
