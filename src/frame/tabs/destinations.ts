/** The places of the tab bar, in its order. */
export const GLOBAL_DESTINATIONS = ['markets', 'up-down', 'sports', 'feed', 'portfolio'] as const;
export type GlobalDestination = (typeof GLOBAL_DESTINATIONS)[number];

export const GLOBAL_DESTINATION_ROUTES = {
  markets: '/(tabs)/prediction',
  'up-down': '/(tabs)/up-or-down',
  sports: '/(tabs)/sports',
  feed: '/(tabs)/feed',
  portfolio: '/(tabs)/home',
} as const satisfies Record<GlobalDestination, string>;

/** Where flows send somebody back to: a tab, or the account, which is none. */
export const GLOBAL_RETURN_DESTINATION_ROUTES = {
  ...GLOBAL_DESTINATION_ROUTES,
  account: '/account',
} as const;

export const GLOBAL_DESTINATION_LABELS: Readonly<Record<GlobalDestination | 'account', string>> = {
  markets: 'Markets',
  'up-down': 'Up/Down',
  sports: 'Sports',
  feed: 'Social',
  portfolio: 'Portfolio',
  account: 'Account',
};

/** A tab's address as the route stack reports it. */
const tabPath = (destination: GlobalDestination): string =>
  GLOBAL_DESTINATION_ROUTES[destination].slice('/(tabs)'.length);

/** The name of a tab's screen among the routes. */
export const getTabScreenName = (destination: GlobalDestination): string => tabPath(destination).slice(1);

/** The tab whose first screen is at this path. */
export function getGlobalDestinationForPath(path: string): GlobalDestination | null {
  return GLOBAL_DESTINATIONS.find((destination) => tabPath(destination) === path) ?? null;
}

/** The tab that a path is in, however deep. */
export function getGlobalTabDestinationForPath(path: string): GlobalDestination | null {
  const plain = path.length > 1 && path.endsWith('/') ? path.slice(0, -1) : path;
  const isWithin = (tab: string) => plain === tab || plain.startsWith(`${tab}/`);
  return GLOBAL_DESTINATIONS.find((destination) => isWithin(tabPath(destination))) ?? null;
}

export function getGlobalDestinationRoute(destination: string): string | undefined {
  return new Map<string, string>(Object.entries(GLOBAL_DESTINATION_ROUTES)).get(destination);
}
