import { waitFor } from '@testing-library/react';
import { isAuthReturn } from './authReturn';
import { getAuthReturnAddress, openAuthSession } from './authSession';
import { letWindowOpen } from './openedWindow.fixture';

const PAGE = 'https://elsewhere.example/authorize';

const answer = (url: string) => {
  const tab = new BroadcastChannel('nuvra.auth-return');
  tab.postMessage(url);
  tab.close();
};

test('in a browser the answer comes from the window that returned to the app', async () => {
  const { open, opened } = letWindowOpen();
  let know = (_url: string) => {};
  const session = openAuthSession(
    new Promise((resolve) => {
      know = resolve;
    }),
  );
  // Safari opens none once the press is over.
  expect(open).toHaveBeenCalledTimes(1);
  know(PAGE);
  await waitFor(() => expect(opened).toMatchObject({ opener: null, location: { href: PAGE } }));
  answer('https://elsewhere.example/?code=1');
  const url = `${getAuthReturnAddress()}?code=1&state=a`;
  answer(url);
  expect(await session).toEqual({ type: 'answered', url });
});

test('whoever comes back without an answer has closed the window; a blocked one has failed', async () => {
  const { open } = letWindowOpen();
  jest.useFakeTimers();
  const ended = jest.fn();
  void openAuthSession(Promise.resolve(PAGE)).then(ended);
  window.dispatchEvent(new Event('focus'));
  await jest.advanceTimersByTimeAsync(500);
  window.dispatchEvent(new Event('blur'));
  await jest.advanceTimersByTimeAsync(60_000);
  expect(ended).not.toHaveBeenCalled();
  window.dispatchEvent(new Event('focus'));
  await jest.advanceTimersByTimeAsync(2000);
  expect(ended).toHaveBeenCalledWith({ type: 'dismissed' });
  jest.useRealTimers();

  open.mockReturnValue(null);
  expect(await openAuthSession(Promise.resolve(PAGE))).toEqual({ type: 'failed' });
});

test('a window that waits for its address closes when none comes, or nobody waits for it any more', async () => {
  const { opened } = letWindowOpen();
  await expect(openAuthSession(Promise.reject(new Error('Not now')))).rejects.toThrow('Not now');
  expect(opened.close).toHaveBeenCalledTimes(1);
  for (const address of [null, 'javascript:alert(1)']) await openAuthSession(Promise.resolve(address));
  expect(opened.close).toHaveBeenCalledTimes(3);

  jest.useFakeTimers();
  const late = new Promise<string>((resolve) => setTimeout(() => resolve(PAGE), 5000));
  const session = openAuthSession(late);
  window.dispatchEvent(new Event('focus'));
  await jest.advanceTimersByTimeAsync(6000);
  jest.useRealTimers();
  expect(await session).toEqual({ type: 'dismissed' });
  expect(opened.close).toHaveBeenCalledTimes(4);
  expect(opened.location.href).toBe('');
});

test.each([
  ['nuvra://?code=1&state=a', true],
  ['nuvra:///?state=a', true],
  ['nuvra://market/a?state=1', false],
  ['nuvra://?ref=x', false],
  ['/prediction?state=a', false],
])('%s is an answer to a page that the app has shown: %s', (link, isAnswer) => {
  expect(isAuthReturn(link)).toBe(isAnswer);
});
