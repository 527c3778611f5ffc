import { act, render, screen } from '@testing-library/react';
import type { WebViewProps } from '@/platform/webViewProps';
import { CoinbaseGuestCheckoutWebView } from './CoinbaseGuestCheckoutWebView';
import { coinbaseBridgeScript } from './coinbaseMessages';

let mockPage: WebViewProps;
jest.mock('@/platform/webView', () => ({
  WebView(props: WebViewProps) {
    mockPage = props;
    return <div data-testid={props.testID} />;
  },
}));

const ORIGIN = 'http://coinbase.localhost:8787';
const PAGE = `${ORIGIN}/checkout/1`;

function show(paymentUrl = PAGE, fallbackOrderId?: string) {
  const told: unknown[][] = [];
  const tell =
    (name: string) =>
    (...values: unknown[]) =>
      void told.push([name, ...values]);
  render(
    <CoinbaseGuestCheckoutWebView
      paymentUrl={paymentUrl}
      paymentMethod="GUEST_CHECKOUT_GOOGLE_PAY"
      fallbackOrderId={fallbackOrderId}
      onLoadSuccess={tell('ready')}
      onCommitSuccess={tell('paid')}
      onPollingSuccess={tell('delivered')}
      onCancel={tell('cancel')}
      onError={tell('error')}
    />,
  );
  const post = (message: unknown, sourceUrl = ORIGIN) =>
    act(() => mockPage.onMessage?.({ data: JSON.stringify(message), sourceUrl }));
  return { told, post };
}

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test.each<[string, unknown, unknown[][]]>([
  ['capitals', { eventName: 'ONRAMP_API.LOAD_SUCCESS' }, [['ready']]],
  [
    'a record inside a text',
    JSON.stringify({ eventName: 'onramp_api.commit_success', data: JSON.stringify({ orderId: 'c1' }) }),
    [['paid', 'c1']],
  ],
  ['no order', { event: 'onramp_api.polling_success' }, [['delivered', 'own-1']]],
  ['a cancel', { type: 'onramp_api.cancel' }, [['cancel']]],
  ['an error', { eventName: 'onramp_api.commit_error', data: { errorMessage: 'No' } }, [['error', 'No']]],
  [
    'an error that is no text',
    { eventName: 'onramp_api.load_error', data: { error: { code: 1 } } },
    [['error', 'Google Pay checkout failed']],
  ],
  ['an event that is no text', { eventName: { a: 1 } }, []],
  ['something else', 'hello', []],
])('understands %s', (_name, message, expected) => {
  const { told, post } = show(PAGE, 'own-1');
  post(message);
  expect(told).toEqual(expected);
});

it('ignores pages of other origins, and orders without an id', () => {
  const { told, post } = show();
  post({ eventName: 'onramp_api.polling_success', data: { orderId: 'x' } }, 'https://evil.example');
  post({ eventName: 'onramp_api.polling_success', data: { orderId: 'x' } }, '');
  post({ eventName: 'onramp_api.commit_success' });
  expect(told).toEqual([]);
});

it('shows no page but Coinbase’s', () => {
  expect(show('https://coinbase.example/checkout/1').told).toEqual([
    ['error', 'Coinbase returned an untrusted payment link'],
  ]);
  expect(screen.queryByTestId('ramp.coinbase.button')).toBeNull();

  const { told } = show();
  const request = { isTopFrame: true, navigationType: 'other' };
  expect(mockPage.isAllowed('about:blank', request)).toBe(true);
  expect(mockPage.isAllowed(`${ORIGIN}/next`, request)).toBe(true);
  const ofFrame = { ...request, isTopFrame: false };
  expect(mockPage.isAllowed('https://applepay.example/sheet', ofFrame)).toBe(true);
  expect(mockPage.isAllowed('otherapp://open', ofFrame)).toBe(false);
  expect(told).toEqual([]);
  expect(mockPage.isAllowed('https://evil.example/', request)).toBe(false);
  expect(told).toEqual([['error', 'Coinbase checkout tried to leave its trusted payment page']]);
});

it('gives a silent page a minute from its last load', () => {
  const { told, post } = show();
  act(() => mockPage.onLoadStart?.(PAGE));
  act(() => jest.advanceTimersByTime(50_000));
  act(() => mockPage.onLoadStart?.(PAGE));
  act(() => jest.advanceTimersByTime(59_999));
  expect(told).toEqual([]);
  act(() => jest.advanceTimersByTime(1));
  expect(told).toEqual([['error', 'Google Pay checkout timed out. Please try again.']]);

  act(() => mockPage.onLoadStart?.(PAGE));
  post({ eventName: 'onramp_api.load_success' });
  act(() => jest.advanceTimersByTime(100_000));
  expect(told.slice(1)).toEqual([['ready']]);

  // A page that gives itself another address says no more than that it is loaded.
  act(() => mockPage.onLoadStart?.(`${PAGE}#ready`));
  act(() => mockPage.onLoad?.(`${PAGE}#ready`));
  act(() => jest.advanceTimersByTime(100_000));
  expect(told.slice(1)).toEqual([['ready']]);
});

test.each([
  [{ description: 'No connection' }, 'No connection'],
  [{ description: '' }, 'Failed to load Coinbase checkout'],
  [{ description: '', status: 503 }, 'Coinbase checkout failed with status 503'],
])('tells of the failure %j', (failure, message) => {
  const { told } = show();
  act(() => mockPage.onError?.(failure));
  expect(told).toEqual([['error', message]]);
});

it('hands Coinbase’s own messages on to the app once, and nobody else’s', () => {
  const postMessage = jest.fn();
  Object.assign(window, { ReactNativeWebView: { postMessage } });
  const script = coinbaseBridgeScript(ORIGIN);
  for (let time = 0; time < 2; time += 1) new Function(script)();
  const say = (data: unknown, origin?: string) =>
    window.dispatchEvent(new MessageEvent('message', { data, origin }));
  say({ eventName: 'a' }, ORIGIN);
  say('b', ORIGIN);
  say('forged', 'https://evil.example');
  document.dispatchEvent(new MessageEvent('message', { data: 'c' }));
  expect(postMessage.mock.calls).toEqual([['{"eventName":"a"}'], ['b'], ['c']]);
});
