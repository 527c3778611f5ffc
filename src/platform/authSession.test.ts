import { isAuthReturn } from './authReturn';
import { getAuthReturnAddress, openAuthSession } from './authSession';

const PAGE = 'https://elsewhere.example/authorize';
const open = jest.spyOn(window, 'open');
beforeEach(() => open.mockReturnValue(window));

const answer = (url: string) => {
  const tab = new BroadcastChannel('nuvra.auth-return');
  tab.postMessage(url);
  tab.close();
};

test('in a browser the answer comes from the window that returned to the app', async () => {
  const session = openAuthSession(PAGE);
  answer('https://elsewhere.example/?code=1');
  const url = `${getAuthReturnAddress()}?code=1&state=a`;
  answer(url);
  expect(await session).toEqual({ type: 'answered', url });
  expect(open).toHaveBeenCalledWith(PAGE, '_blank', expect.anything());
});

test('whoever comes back without an answer has closed the window; a blocked one has failed', async () => {
  jest.useFakeTimers();
  const ended = jest.fn();
  void openAuthSession(PAGE).then(ended);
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
  expect(await openAuthSession(PAGE)).toEqual({ type: 'failed' });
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
