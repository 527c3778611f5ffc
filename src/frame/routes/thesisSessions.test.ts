import { isConfirmedThesisExecution } from '@/features/social/thesis/confirmedExecution';
import {
  createSocialThesisComposerSession,
  getSocialThesisComposerSession,
  SOCIAL_THESIS_SESSION_TTL_MS,
  useSocialThesisComposerStore,
} from './thesisSessions';

test('a session lasts a quarter of an hour', () => {
  const source = { kind: 'executed_trade', orderId: 'o' } as const;
  const id = createSocialThesisComposerSession(source, 1000);
  const end = 1000 + SOCIAL_THESIS_SESSION_TTL_MS;
  expect(getSocialThesisComposerSession(id, end - 1)?.source).toBe(source);
  expect(createSocialThesisComposerSession(source, 1000)).not.toBe(id);
  expect(getSocialThesisComposerSession(id, end)).toBeUndefined();
  expect(useSocialThesisComposerStore.getState().sessions.size).toBe(1);
});

test.each([
  [{ status: ' confirmed ' }, true],
  [{ status: 'LIVE', fillReceipt: { state: 'partially_filled' } }, true],
  [{ status: 'PENDING' }, false],
  [undefined, false],
])('whether %j has traded', (execution, isConfirmed) => {
  expect(isConfirmedThesisExecution(execution)).toBe(isConfirmed);
});
