import { noteOwner, OwnerChangedError, provideSessionIdentity, type SessionIdentity } from './owner';

let identity: SessionIdentity;
beforeEach(() => {
  identity = { subject: 'ada', generation: 1 };
  provideSessionIdentity(() => identity);
});

test.each([
  ['somebody else signed in', { subject: 'ben', generation: 2 }],
  ['nobody is signed in', { subject: null, generation: 2 }],
  ['the same person signed out and in again', { subject: 'ada', generation: 2 }],
])('work loses its owner when %s', async (_, next) => {
  const owner = noteOwner();
  const saved = owner.settle(Promise.resolve('done'));
  identity = next;
  await expect(saved).rejects.toBeInstanceOf(OwnerChangedError);
  await expect(owner.settle(Promise.reject(new Error('offline')))).rejects.toBeInstanceOf(OwnerChangedError);
  expect(owner.isCurrent()).toBe(false);
});

test('work keeps its owner, and its own failure, while nothing changes', async () => {
  let account = 'main';
  const owner = noteOwner({ account: () => account });
  await expect(owner.settle(Promise.resolve('done'))).resolves.toBe('done');
  await expect(owner.settle(Promise.reject(new Error('offline')))).rejects.toThrow('offline');
  account = 'linked';
  expect(owner.isCurrent()).toBe(false);
});
