import { createPersonStore } from '@/core/stores/createStore';
import { GLOBAL_DESTINATION_LABELS, GLOBAL_RETURN_DESTINATION_ROUTES } from '@/frame/tabs/destinations';

/** Where the assistant was opened from by a header, so that closing it leads back there. */

export type AskNuvraReturnTab = keyof typeof GLOBAL_RETURN_DESTINATION_ROUTES;

interface AskNuvraShell {
  /** The latest entry that has not been left yet. */
  activeEntryKey: string | null;
  returnTab: AskNuvraReturnTab;
}

const NO_ORIGIN: AskNuvraShell = { activeEntryKey: null, returnTab: 'markets' };

export const useAskNuvraShellStore = createPersonStore(() => NO_ORIGIN);

const SOURCES: Record<AskNuvraReturnTab, readonly string[]> = {
  markets: ['markets', 'predict', 'prediction'],
  'up-down': ['up-down', 'updown', 'up-or-down'],
  sports: ['sport', 'sports'],
  feed: ['feed', 'social'],
  portfolio: [
    'home',
    'portfolio',
    'market',
    'swap',
    'trade',
    'hyperliquid',
    'perps',
    'spot',
    'stake',
    'vaults',
  ],
  account: ['account', 'airdrop', 'rewards', 'you'],
};
const RETURN_TABS = Object.keys(SOURCES) as AskNuvraReturnTab[];

let entryCount = 0;

/** Notes the part of the app that the assistant is opened from. Its key goes to the screen; null for no such part. */
export function enterAskNuvra(source: string): string | null {
  const returnTab = RETURN_TABS.find((tab) => SOURCES[tab].includes(source));
  if (!returnTab) return null;
  entryCount += 1;
  const activeEntryKey = `${Date.now().toString(36)}-${entryCount.toString(36)}`;
  useAskNuvraShellStore.setState({ activeEntryKey, returnTab });
  return activeEntryKey;
}

/** An older screen does not take the origin of a newer one along. Without a key, it is always forgotten. */
export function clearAskNuvraOrigin(entryKey?: string): void {
  if (entryKey && entryKey !== useAskNuvraShellStore.getState().activeEntryKey) return;
  useAskNuvraShellStore.setState(NO_ORIGIN, true);
}

const readReturnTab = (tab: string | null | undefined): AskNuvraReturnTab =>
  RETURN_TABS.find((known) => known === tab) ?? 'markets';

export const getAskNuvraReturnRoute = (tab: string | null | undefined) =>
  GLOBAL_RETURN_DESTINATION_ROUTES[readReturnTab(tab)];

export const getAskNuvraReturnLabel = (tab: string | null | undefined): string =>
  GLOBAL_DESTINATION_LABELS[readReturnTab(tab)];

interface ScreenEntry {
  activeEntryKey: string | null;
  entry?: string;
  entryKey?: string;
}

/** Whether this screen is the one that a header has opened last. */
export const hasActiveAskNuvraFabOrigin = ({ activeEntryKey, entry, entryKey }: ScreenEntry): boolean =>
  entry === 'fab' && Boolean(entryKey) && entryKey === activeEntryKey;

export const getAskNuvraFallbackReturnTab = ({
  returnTab,
  ...entry
}: ScreenEntry & { returnTab: AskNuvraReturnTab }): AskNuvraReturnTab =>
  hasActiveAskNuvraFabOrigin(entry) ? returnTab : 'markets';
