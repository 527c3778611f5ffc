import { fastStore } from '@/platform/storage';
import { usePredictionExplorePinsStore } from './explorePinsStore';
import {
  createScopeBoundPredictionProfileSaver,
  DEFAULT_PREDICTION_PROFILE,
  getPredictionPersonalizationScope,
  isPredictionForYouAvailable,
  shouldPresentPredictionInterests,
} from './personalizationModel';
import { usePredictionPersonalizationStore } from './personalizationStore';

const profiles = usePredictionPersonalizationStore.getState;
const pins = () => usePredictionExplorePinsStore.getState();

beforeEach(() => {
  usePredictionPersonalizationStore.setState({ profiles: {} });
  usePredictionExplorePinsStore.setState({ pins: [] });
});

test.each([
  [' abc ', 'user:abc'],
  ['  ', 'guest'],
  ['', 'guest'],
  [null, 'guest'],
])('the interests of "%s" are kept for %s', (userId, scope) => {
  expect(getPredictionPersonalizationScope(userId)).toBe(scope);
});

test('For You is offered to people who are signed in', () => {
  expect(isPredictionForYouAvailable({ isAuthenticated: true, userId: '1' })).toBe(true);
  expect(isPredictionForYouAvailable({ isAuthenticated: true, userId: '' })).toBe(false);
  expect(isPredictionForYouAvailable({ isAuthenticated: false, userId: '1' })).toBe(false);
});

test('people are asked for their interests once, and not when they have answered', () => {
  const now = {
    enabled: true,
    isActive: true,
    taxonomyReady: true,
    shownThisSession: false,
    profile: DEFAULT_PREDICTION_PROFILE,
  };
  expect(shouldPresentPredictionInterests(now)).toBe(true);
  for (const change of [
    { enabled: false },
    { isActive: false },
    { taxonomyReady: false },
    { shownThisSession: true },
    { profile: { onboardingStatus: 'skipped' } },
    { profile: undefined },
  ]) {
    expect(shouldPresentPredictionInterests({ ...now, ...change })).toBe(false);
  }
});

test('interests are tidied, and kept apart for everybody', () => {
  const many = Array.from({ length: 30 }, (_, index) => `topic-${index}`);
  profiles().updateProfile('guest', { categorySlugs: [' crypto ', 'crypto', ''], subtopicSlugs: many });
  profiles().updateProfile('guest', { onboardingStatus: 'completed' });
  profiles().updateProfile('user:ada', { onboardingStatus: 'skipped' });
  expect(profiles().getProfile('guest')).toEqual({
    onboardingStatus: 'completed',
    categorySlugs: ['crypto'],
    subtopicSlugs: many.slice(0, 24),
    excludedTopicSlugs: [],
  });
  profiles().clearProfile('guest');
  expect(profiles().profiles).toEqual({
    'user:ada': { ...DEFAULT_PREDICTION_PROFILE, onboardingStatus: 'skipped' },
  });
});

test('interests are never saved for somebody who came in between', async () => {
  const save = jest.fn(async () => undefined);
  let scope = 'user:ada';
  const saver = createScopeBoundPredictionProfileSaver({
    presentedScope: 'user:ada',
    getCurrentScope: () => scope,
    save,
  });
  await saver(DEFAULT_PREDICTION_PROFILE);
  scope = 'user:bob';
  await expect(saver(DEFAULT_PREDICTION_PROFILE)).rejects.toMatchObject({
    name: 'PredictionPersonalizationScopeChangedError',
    code: 'PREDICTION_PERSONALIZATION_SCOPE_CHANGED',
  });
  expect(save).toHaveBeenCalledTimes(1);
});

test('a second press takes a pin away, however the whole category was named', () => {
  pins().togglePin('crypto');
  pins().togglePin('crypto', 'bitcoin');
  pins().togglePin('crypto', null);
  expect(pins().pins).toEqual([
    { categorySlug: 'crypto', subtopicSlug: 'bitcoin', pinnedAt: expect.any(Number) },
  ]);
});

test('both survive a restart, and what is damaged is left out', async () => {
  const restartWith = async (state: object) => {
    usePredictionPersonalizationStore.setState({ profiles: {} });
    usePredictionExplorePinsStore.setState({ pins: [] });
    for (const store of [usePredictionPersonalizationStore, usePredictionExplorePinsStore]) {
      fastStore.set(store.persist.getOptions().name ?? '', JSON.stringify({ state, version: 1 }));
      await store.persist.rehydrate();
    }
    return [profiles().profiles, pins().pins];
  };
  const pin = { categorySlug: 'crypto', subtopicSlug: null, pinnedAt: 1 };
  const guest = DEFAULT_PREDICTION_PROFILE;
  const saved = {
    profiles: { guest, 'user:ada': { categorySlugs: null } },
    pins: [pin, { pinnedAt: 1 }, null],
  };
  expect(await restartWith(saved)).toEqual([{ guest }, [pin]]);
  expect(await restartWith({ profiles: null, pins: {} })).toEqual([{}, []]);
});
