type Params = Readonly<Record<string, unknown>>;

/** All cached combo data. Marking a root as stale refreshes every account, page and filter of its kind. */
export const comboQueryKeys = {
  markets: (params: Params = {}) => ['prediction-combos', 'markets', params] as const,
  positionsRoot: ['prediction-combos', 'positions'] as const,
  positions: (address?: string | null, params: Params = {}) =>
    ['prediction-combos', 'positions', address || null, params] as const,
  activityRoot: ['prediction-combos', 'activity'] as const,
  activity: (address?: string | null, params: Params = {}) =>
    ['prediction-combos', 'activity', address || null, params] as const,
};
