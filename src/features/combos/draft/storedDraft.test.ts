/*
 * Checks what the draft store takes back from storage when the app starts. Each test writes a
 * record, loads the store module afresh through restart, and reads the state that results. Storage
 * has to outlive these restarts, so it is emptied only after each test.
 */
import { fastStore } from '@/platform/storage';

const NAME = 'prediction-combo-draft-v2';
const pick = {
  conditionId: '0xa',
  normalOrderTokenId: 'token',
  comboPositionId: 'leg',
  side: 'YES',
  catalogRevision: 'r1',
  display: { marketTitle: 'Will it rain?', outcomeLabel: 'Yes' },
  sourceSurface: 'predict',
  availability: 'eligible',
  availabilityMessage: null,
  addedAt: 1,
  updatedAt: 1,
};

/** Starts the app's part of it anew, as after a restart. */
function restart(record?: unknown) {
  // Strings are stored as they are, which allows broken JSON; without a record, whatever is
  // already stored is read.
  if (record !== undefined) fastStore.set(NAME, typeof record === 'string' ? record : JSON.stringify(record));
  let started: typeof import('./comboDraftStore') | undefined;
  jest.isolateModules(() => {
    started = require('./comboDraftStore');
  });
  if (!started) throw new Error('It did not start');
  return started.useComboBuilderStore.getState();
}
const saved = (state: object, version = 2) => ({
  version,
  state: { scope: 'user:7:polymarket:0xada', picks: [pick], validationStatus: 'valid', ...state },
});

afterEach(() => {
  for (const key of fastStore.keys()) fastStore.remove(key);
});

test('a restart finds the picks, to be checked again', () => {
  // The record says 'valid', yet the status must come back as 'idle', which makes the lifecycle
  // hook check again.
  const draft = restart(saved({ expiresAt: Date.now() + 60_000, maxLegCount: 5 }));
  expect(draft).toMatchObject({ picks: [pick], validationStatus: 'idle', maxLegCount: 5, hasHydrated: true });
});

test('a draft of yesterday is dropped, unless its execution is pending', () => {
  const expiresAt = Date.now() - 1;
  expect(restart(saved({ expiresAt }))).toMatchObject({ picks: [], scope: 'user:7:polymarket:0xada' });
  const pending = { pendingExecutionId: 'e1', pendingStake: '10', pendingLinkedAccountId: 'l1' };
  expect(restart(saved({ expiresAt, ...pending }))).toMatchObject({ picks: [pick], ...pending });
});

test('a damaged pick costs only itself, and an unreadable record or one of another version all', () => {
  // Without a display the first pick is lost; the second stays, with addedAt 0 and no imageUrl.
  const damaged = saved({
    picks: [
      { ...pick, display: null },
      { ...pick, display: { ...pick.display, imageUrl: 7 }, addedAt: null },
    ],
    maxLegCount: 'many',
    pendingExecutionId: 'e1',
  });
  expect(restart(damaged)).toMatchObject({
    picks: [{ ...pick, addedAt: 0 }],
    maxLegCount: null,
    pendingExecutionId: 'e1',
  });
  // toMatchObject passes over extra fields, so the dropped imageUrl needs its own look.
  expect(restart().picks[0]?.display.imageUrl).toBeUndefined();
  // hasHydrated must turn true even here, because the lifecycle hook checks no changed picks
  // before that.
  for (const record of [saved({}, 1), '{"version":2,"sta']) {
    expect(restart(record)).toMatchObject({ picks: [], scope: null, hasHydrated: true });
  }
});
