import { t } from '@/ui/language';
import {
  choosePreset,
  clearPreset,
  clearTraderField,
  createFilterDraft,
  currentDraft,
  hasAppliedTraderFilters,
  hasDraftTraderFilters,
  isDraftChanged,
  NO_SIGNALS_FILTER,
  resetDraft,
  type SignalsFilterDraft,
  setDraftField,
  type TraderSignalsFilter,
  toggleDraftMember,
} from './signalsFilter';
import { getTraderChips } from './traderChips';
import { buildAppliedFilter, buildMarketCategoryOptions, changeVenue, getVenueChoices } from './venues';

const draftOf = (filter: Partial<TraderSignalsFilter> = {}) =>
  createFilterDraft({ ...NO_SIGNALS_FILTER, ...filter });
const PRESET = {
  id: 'steady',
  name: '',
  tagline: '',
  icon: '',
  filters: { traderView: 'hot', minStreak: 3 },
};

test('a draft starts from what is applied, and from nothing with everything open', () => {
  const empty = draftOf();
  expect(empty).toMatchObject({
    traderView: 'all',
    traderLabel: 'all',
    marketPlatform: 'all',
    marketCategory: 'all',
    marketSort: 'trending',
    traderMode: 'strategy',
    selectedPresetId: null,
  });
  expect(isDraftChanged(empty, true)).toBe(false);
  const modes: [Partial<TraderSignalsFilter>, string][] = [
    [{ preset: 'steady', traderView: 'hot' }, 'strategy'],
    [{ traderView: 'hot' }, 'customize'],
    [{ minStreak: 3 }, 'customize'],
    [{ excludeBots: true }, 'customize'],
    [{ excludeBots: false }, 'strategy'],
    [{ minWinRate: 60 }, 'strategy'],
  ];
  expect(modes.map(([filter]) => draftOf(filter).traderMode)).toEqual(modes.map(([, mode]) => mode));
});

test('edits end when another filter is applied', () => {
  const draft = toggleDraftMember(draftOf(), 'types', 'GIGAWHALE');
  const held = { source: NO_SIGNALS_FILTER, draft };
  expect(currentDraft(held, NO_SIGNALS_FILTER)).toBe(draft);
  expect(currentDraft(held, { ...NO_SIGNALS_FILTER }).types).toEqual([]);
});

test('members of a list come in the order of choice and go with a second press', () => {
  const toggle = (draft: SignalsFilterDraft, tier: 'new' | 'active') =>
    toggleDraftMember(draft, 'traderTiers', tier);
  const both = toggle(toggle(draftOf(), 'new'), 'active');
  expect(both.traderTiers).toEqual(['new', 'active']);
  expect(toggle(toggle(both, 'new'), 'new').traderTiers).toEqual(['active', 'new']);
  expect(toggle(both, 'new').traderTiers).toEqual(['active']);
});

test('a strategy replaces all fields of traders, and ends with the first of them that is changed', () => {
  const before = draftOf({ minSharpe: 2, traderLabel: 'winner', minWinRate: 60, marketSort: 'newest' });
  const chosen = choosePreset(before, PRESET);
  expect(chosen).toMatchObject({
    traderView: 'hot',
    traderLabel: 'all',
    minStreak: 3,
    minSharpe: undefined,
    minWinRate: 60,
    marketSort: 'newest',
    traderMode: 'strategy',
    selectedPresetId: 'steady',
  });
  const removed = buildAppliedFilter(clearTraderField(chosen, 'minStreak'), []);
  expect(removed).toMatchObject({ traderView: 'hot', minStreak: undefined, preset: undefined });
  expect(setDraftField(chosen, 'minSharpe', 1)).toMatchObject({ minSharpe: 1, selectedPresetId: null });
  expect(setDraftField(chosen, 'marketSort', 'volume').selectedPresetId).toBe('steady');

  const cleared = clearPreset(chosen);
  expect(cleared).toMatchObject({ traderView: 'all', minWinRate: 60, traderMode: 'strategy' });
  expect(cleared.minStreak ?? cleared.selectedPresetId).toBeNull();
  expect(resetDraft({ ...chosen, traderMode: 'customize' })).toEqual({
    ...draftOf(),
    traderMode: 'customize',
  });
});

describe('a venue', () => {
  const venues = [
    { value: 'all', label: 'All' },
    { value: 'few', label: 'Few', supportedSorts: ['volume', 'newest'] },
    { value: 'one', label: 'One', supportedSorts: ['volume', 'newest'], defaultSort: 'newest' },
    { value: 'plain', label: 'Plain', supportsCategories: false, usesInlineApply: true },
  ];

  test.each([
    ['all', 'trending', 'trending'],
    ['few', 'trending', 'volume'],
    ['few', 'newest', 'newest'],
    ['one', 'volume', 'newest'],
    ['gone', 'volume', 'volume'],
  ])('"%s" turns the order "%s" into "%s", when chosen and when applied', (venue, asked, given) => {
    const draft = draftOf({ marketSort: asked, marketCategory: 'crypto' });
    const changed = changeVenue(draft, venue, venues);
    expect(changed).toMatchObject({ marketPlatform: venue, marketCategory: 'all', marketSort: given });
    const applied = buildAppliedFilter({ ...draft, marketPlatform: venue }, venues);
    expect(applied).toMatchObject({ marketCategory: 'crypto', marketSort: given });
  });

  test('says what can be chosen there', () => {
    const sorts = ['trending', 'newest', 'volume'].map((value) => ({ value }));
    const at = (marketPlatform: string) => getVenueChoices({ marketPlatform }, venues, sorts);
    expect(at('few')).toEqual({
      sorts: [{ value: 'newest' }, { value: 'volume' }],
      supportsCategories: true,
      usesInlineApply: false,
    });
    expect(at('plain')).toEqual({ sorts, supportsCategories: false, usesInlineApply: true });
    const applied = buildAppliedFilter(
      draftOf({ marketPlatform: 'plain', marketCategory: 'crypto', minRoi: 5, minActivePositions: 2 }),
      venues,
    );
    expect(applied.marketCategory).toBe('all');
    expect(applied.minRoi ?? applied.minActivePositions).toBeUndefined();
  });
});

test('tags come before the categories that they do not name', () => {
  const options = buildMarketCategoryOptions({
    featuredTags: [{ slug: 'politics', label: 'US politics' }],
    trendingTags: [
      { slug: 'owls', label: 'Owls' },
      { slug: 'politics', label: 'Again' },
    ],
  });
  expect(options.slice(0, 4).map(({ label }) => label)).toEqual(['All', 'US politics', 'Owls', 'Sports']);
  expect(new Set(options.map(({ id }) => id)).size).toBe(options.length);
  expect(buildMarketCategoryOptions(undefined)[1]).toEqual({ id: 'politics', label: 'Politics' });
});

test('each field of traders has a chip with its value', () => {
  const labels = (filter: Partial<TraderSignalsFilter>) =>
    getTraderChips(draftOf(filter), t).map(({ key, label }) => `${key}: ${label}`);
  expect(
    labels({
      excludeBots: true,
      profitableOnly: true,
      activeWithin: '30d',
      depositTier: 'odd',
      growthType: 'systematic',
      minStreak: 3,
      minSharpe: 2,
      minMultiplier: 1.5,
      minAvgWin: 2500,
      traderCategory: 'ai',
      traderLabel: 'winner',
      traderView: 'emerging',
    }),
  ).toEqual([
    'view-emerging: Emerging',
    'label-winner: Winning',
    'category-ai: AI',
    'ev-2500: $3K+ a trade',
    'multiplier-1.5: Grew 1.5×',
    'sharpe-2: Sharpe 2.0+',
    'streak-3: 3+ wins in a row',
    'growth-systematic: Systematic',
    'deposit-odd: odd',
    'active-30d: Active this month',
    'profitable-only: Profitable only',
    'exclude-bots: Without bots',
  ]);
  expect([999, 1000, 1499].map((minAvgWin) => labels({ minAvgWin })[0]?.split(': ')[1])).toEqual([
    '$999+ a trade',
    '$1K+ a trade',
    '$1K+ a trade',
  ]);
  expect(labels({ growthType: '', activeWithin: '', excludeBots: false })).toEqual([]);
});

test.each<[Partial<TraderSignalsFilter>, changed: boolean, narrowsTraders: boolean]>([
  [{ types: ['GIGAWHALE'] }, true, false],
  [{ marketPlatform: 'polymarket' }, true, false],
  [{ marketSort: 'newest' }, true, false],
  [{ minWinRate: 60 }, true, true],
  [{ traderView: 'hot' }, true, true],
  [{ growthType: 'systematic' }, false, true],
  [{ preset: 'steady' }, false, true],
  [{ profitableOnly: false }, false, false],
])('%j: to reset %s, traders narrowed %s', (filter, changed, narrowsTraders) => {
  expect(isDraftChanged(draftOf(filter), true)).toBe(changed);
  expect(hasDraftTraderFilters(draftOf(filter))).toBe(narrowsTraders);
  expect(hasAppliedTraderFilters(filter)).toBe(narrowsTraders);
  const inCategory = draftOf({ marketCategory: 'crypto' });
  expect([true, false].map((shows) => isDraftChanged(inCategory, shows))).toEqual([true, false]);
});
