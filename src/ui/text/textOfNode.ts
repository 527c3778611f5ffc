import type { ReactNode } from 'react';

/** What a node says in plain words. Views in it are left out. */
export const textOfNode = (node: ReactNode): string =>
  [node]
    .flat()
    .filter((part) => typeof part === 'string' || typeof part === 'number')
    .join('');
