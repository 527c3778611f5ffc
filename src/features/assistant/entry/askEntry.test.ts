import {
  clearAskNuvraOrigin,
  enterAskNuvra,
  getAskNuvraFallbackReturnTab,
  getAskNuvraReturnLabel,
  getAskNuvraReturnRoute,
  hasActiveAskNuvraFabOrigin,
  useAskNuvraShellStore,
} from './askEntry';

beforeEach(() => clearAskNuvraOrigin());

/** Where the screen of this entry leads back to. */
const returnTabOf = (entryKey: string | null, entry = 'fab') =>
  getAskNuvraFallbackReturnTab({
    ...useAskNuvraShellStore.getState(),
    entry,
    entryKey: entryKey ?? undefined,
  });

test('the latest entry leads back to its tab, and an older one takes nothing from it', () => {
  const older = enterAskNuvra('swap');
  expect(returnTabOf(older)).toBe('portfolio');
  const newer = enterAskNuvra('sport');
  expect(newer).not.toBe(older);
  expect([returnTabOf(older), returnTabOf(newer), returnTabOf(newer, 'tab')]).toEqual([
    'markets',
    'sports',
    'markets',
  ]);
  expect(enterAskNuvra('settings')).toBeNull();
  clearAskNuvraOrigin(older ?? '');
  expect(returnTabOf(newer)).toBe('sports');
  clearAskNuvraOrigin(newer ?? '');
  expect(useAskNuvraShellStore.getState()).toEqual({ activeEntryKey: null, returnTab: 'markets' });
  expect(hasActiveAskNuvraFabOrigin({ activeEntryKey: '', entry: 'fab', entryKey: '' })).toBe(false);
});

test('unknown tabs lead to the markets', () => {
  expect(['account', 'settings', 'toString', null].map(getAskNuvraReturnRoute)).toEqual([
    '/account',
    '/(tabs)/prediction',
    '/(tabs)/prediction',
    '/(tabs)/prediction',
  ]);
  expect(['feed', undefined].map(getAskNuvraReturnLabel)).toEqual(['Social', 'Markets']);
});
