import type { AlphaSignal, EnrichedActivityType, WalletTier } from '../activity/activityStream';

/** What somebody narrowed the stream of signals to. An empty list and an absent field narrow nothing. */
interface SignalFilters {
  types: readonly EnrichedActivityType[];
  traderTiers: readonly WalletTier[];
  timeRange?: string;
  /** In dollars. */
  minPositionSize?: number;
  /** In percent. */
  minWinRate?: number;
  minAlphaScore?: number;
  alphaSignals: readonly AlphaSignal[];
}

/** What somebody narrowed a list of markets to. */
export interface MarketFilters {
  /** "all" or a venue. */
  marketPlatform?: string;
  marketCategory?: string;
  marketSort?: string;
}

/** What a strategy can set. */
export interface TraderFields {
  traderView?: string;
  traderLabel?: string;
  traderCategory?: string;
  /** The expected value of a trade, in dollars. */
  minAvgWin?: number;
  growthType?: string;
  depositTier?: string;
  minMultiplier?: number;
  minSharpe?: number;
  activeWithin?: string;
  minStreak?: number;
  profitableOnly?: boolean;
  excludeBots?: boolean;
}

/** What somebody narrowed a list of traders to. Rates are in percent, as they are chosen. */
export interface TraderFilters extends TraderFields {
  minWinRate?: number;
  minRoi?: number;
  minActivePositions?: number;
  /** The strategy that the other fields come from. */
  preset?: string;
}

/** The filter as a screen applies it. One sheet changes it for all three kinds of lists. */
export interface TraderSignalsFilter extends SignalFilters, MarketFilters, TraderFilters {}

/** Where every screen begins. */
export const NO_SIGNALS_FILTER: TraderSignalsFilter = { types: [], traderTiers: [], alphaSignals: [] };

type AlwaysChosen = 'traderView' | 'traderLabel' | 'marketPlatform' | 'marketCategory' | 'marketSort';

/** The copy that is edited while the sheet is open. */
export interface SignalsFilterDraft
  extends Omit<TraderSignalsFilter, AlwaysChosen | 'minRoi' | 'minActivePositions' | 'preset'>,
    Required<Pick<TraderSignalsFilter, AlwaysChosen>> {
  /** Whether the fields of traders are chosen by a strategy or one by one. */
  traderMode: 'strategy' | 'customize';
  selectedPresetId: string | null;
}

/** One way to choose traders. */
export interface SignalsFilterPreset {
  id: string;
  name: string;
  tagline: string;
  /** A name of the Material Design set. */
  icon: string;
  filters: TraderFields;
}

const NO_TRADER_FIELDS = {
  traderView: 'all',
  traderLabel: 'all',
  traderCategory: undefined,
  minAvgWin: undefined,
  growthType: undefined,
  depositTier: undefined,
  minMultiplier: undefined,
  minSharpe: undefined,
  activeWithin: undefined,
  minStreak: undefined,
  profitableOnly: undefined,
  excludeBots: undefined,
} satisfies Record<keyof TraderFields, unknown>;

function hasTraderFields(filter: TraderFields): boolean {
  const { traderView = 'all', traderLabel = 'all', profitableOnly, excludeBots, ...values } = filter;
  if (traderView !== 'all' || traderLabel !== 'all' || profitableOnly || excludeBots) return true;
  const { traderCategory, minAvgWin, growthType, depositTier } = values;
  const { minMultiplier, minSharpe, activeWithin, minStreak } = values;
  return [
    ...[traderCategory, minAvgWin, growthType, depositTier],
    ...[minMultiplier, minSharpe, activeWithin, minStreak],
  ].some((value) => value !== undefined);
}

/** Whether the list of traders is narrowed now. */
export const hasAppliedTraderFilters = (filter: TraderFilters): boolean =>
  hasTraderFields(filter) || filter.minWinRate !== undefined || filter.preset !== undefined;

/** Whether it would be, by what the sheet holds. */
export const hasDraftTraderFilters = (draft: SignalsFilterDraft): boolean =>
  hasTraderFields(draft) || draft.minWinRate !== undefined || draft.selectedPresetId !== null;

export function createFilterDraft(filter: TraderSignalsFilter): SignalsFilterDraft {
  const { preset, minRoi: _minRoi, minActivePositions: _minActivePositions, ...fields } = filter;
  return {
    ...fields,
    traderView: filter.traderView ?? 'all',
    traderLabel: filter.traderLabel ?? 'all',
    marketPlatform: filter.marketPlatform ?? 'all',
    marketCategory: filter.marketCategory ?? 'all',
    marketSort: filter.marketSort ?? 'trending',
    traderMode: !preset && hasTraderFields(filter) ? 'customize' : 'strategy',
    selectedPresetId: preset ?? null,
  };
}

/** A draft with the filter that it was made from. */
interface HeldDraft {
  source: TraderSignalsFilter;
  draft: SignalsFilterDraft;
}

/** Edits end with the filter that they were made to: another object is another filter. */
export const currentDraft = (held: HeldDraft, filter: TraderSignalsFilter): SignalsFilterDraft =>
  held.source === filter ? held.draft : createFilterDraft(filter);

/** Any field may be given its new value, or how to make it from the old one. */
export function setDraftField<Name extends keyof SignalsFilterDraft>(
  draft: SignalsFilterDraft,
  name: Name,
  value: SignalsFilterDraft[Name] | ((old: SignalsFilterDraft[Name]) => SignalsFilterDraft[Name]),
): SignalsFilterDraft {
  const changed = { ...draft, [name]: typeof value === 'function' ? value(draft[name]) : value };
  // A strategy that went on filtering would bring back what was just removed.
  return name in NO_TRADER_FIELDS ? { ...changed, selectedPresetId: null, traderMode: 'customize' } : changed;
}

/** Back to "any", as the chip of a field's choice does when it is removed. */
export const clearTraderField = (draft: SignalsFilterDraft, name: keyof TraderFields): SignalsFilterDraft =>
  setDraftField(draft, name, NO_TRADER_FIELDS[name]);

type ListField = 'types' | 'traderTiers' | 'alphaSignals';

export function toggleDraftMember<Name extends ListField>(
  draft: SignalsFilterDraft,
  name: Name,
  code: SignalsFilterDraft[Name][number],
): SignalsFilterDraft {
  const chosen: readonly unknown[] = draft[name];
  return {
    ...draft,
    [name]: chosen.includes(code) ? chosen.filter((other) => other !== code) : [...chosen, code],
  };
}

export const choosePreset = (
  draft: SignalsFilterDraft,
  { id, filters }: SignalsFilterPreset,
): SignalsFilterDraft => ({
  ...draft,
  ...NO_TRADER_FIELDS,
  ...filters,
  selectedPresetId: id,
  traderMode: 'strategy',
});

export const clearPreset = (draft: SignalsFilterDraft): SignalsFilterDraft => ({
  ...draft,
  ...NO_TRADER_FIELDS,
  selectedPresetId: null,
});

export const resetDraft = ({ traderMode }: SignalsFilterDraft): SignalsFilterDraft => ({
  ...createFilterDraft(NO_SIGNALS_FILTER),
  traderMode,
});

/** Whether there is something to reset. Strategies are cleared by a control of their own. */
export function isDraftChanged(draft: SignalsFilterDraft, showsCategories: boolean): boolean {
  const { types, traderTiers, alphaSignals, timeRange, minPositionSize, minWinRate, minAlphaScore } = draft;
  const { traderCategory, minAvgWin } = draft;
  return (
    [types, traderTiers, alphaSignals].some((list) => list.length > 0) ||
    [timeRange, minPositionSize, minWinRate, minAlphaScore, traderCategory, minAvgWin].some(
      (value) => value !== undefined,
    ) ||
    [draft.traderView, draft.traderLabel, draft.marketPlatform].some((code) => code !== 'all') ||
    (showsCategories && draft.marketCategory !== 'all') ||
    draft.marketSort !== 'trending'
  );
}
