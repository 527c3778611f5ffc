import { createContext } from 'react';

/** How `GlobalDockProvider` tells the part of it that loads late whether there is a dock. */
export const DockEnabledContext = createContext(false);
