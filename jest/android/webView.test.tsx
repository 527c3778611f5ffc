import { act, render, screen } from '@testing-library/react-native';
import { createRef } from 'react';
import type { WebViewProps as NativeProps } from 'react-native-webview';
import { WebView, type WebViewHandle, type WebViewProps } from '@/platform/webView';

const mockOpenLink = jest.fn(async () => true);
jest.mock('@/platform/links', () => ({ openLink: mockOpenLink }));

const PAGE = 'https://pay.example/checkout';

async function show(props: Partial<WebViewProps> = {}) {
  const onLoadStart = jest.fn();
  const onAddress = jest.fn();
  const ref = createRef<WebViewHandle>();
  const isAllowed = jest.fn((url: string) => !url.includes('evil'));
  const common = { url: PAGE, title: 'Payment', isAllowed, onLoadStart, onAddress, ref, testID: 'page' };
  await render(<WebView {...common} {...props} />);
  const native = () => screen.getByTestId('page').props as Required<NativeProps>;
  const ask = (request: object) => native().onShouldStartLoadWithRequest(request as never);
  const start = (url: string, loading = true) =>
    act(async () => native().onLoadStart({ nativeEvent: { url, loading } } as never));
  return { native, ask, start, isAllowed, onLoadStart, onAddress };
}

it('lets the gate decide on every address, and hands those of other apps to the device', async () => {
  const { native, ask, isAllowed } = await show();
  // Anything else would open in the system's browser unasked.
  expect(native().originWhitelist).toEqual(['*']);
  // Android leaves out what it only asks for the top frame.
  expect(ask({ url: `${PAGE}/next` })).toBe(true);
  expect(isAllowed).toHaveBeenLastCalledWith(`${PAGE}/next`, { isTopFrame: true, navigationType: 'other' });
  expect(ask({ url: PAGE, isTopFrame: false, navigationType: 'click' })).toBe(true);
  expect(isAllowed).toHaveBeenLastCalledWith(PAGE, { isTopFrame: false, navigationType: 'click' });

  expect(ask({ url: 'evil://x' })).toBe(false);
  expect(mockOpenLink).not.toHaveBeenCalled();
  expect(ask({ url: 'bankapp://confirm' })).toBe(false);
  expect(mockOpenLink).toHaveBeenCalledWith('bankapp://confirm');
});

it('tells loads from addresses that a page gives itself, and turns back where it was refused too late', async () => {
  const { ask, start, onLoadStart, onAddress } = await show();
  onLoadStart.mockClear();
  onAddress.mockClear();
  await start(`${PAGE}#step-2`, false);
  expect(onLoadStart).not.toHaveBeenCalled();
  expect(onAddress).toHaveBeenCalledWith(`${PAGE}#step-2`);

  ask({ url: 'https://evil.example/' });
  await start('https://evil.example/');
  expect(onLoadStart).not.toHaveBeenCalled();
  expect(onAddress).toHaveBeenCalledTimes(1);
});
