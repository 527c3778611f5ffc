import { act, render, screen } from '@testing-library/react-native';
import { DeviceEventEmitter, TurboModuleRegistry } from 'react-native';
import type { WebViewProps as NativeProps } from 'react-native-webview';
import { clearAfterSignOut } from '@/core/signOut';
import { RampWebView } from '@/features/ramp/web/RampWebView';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { subscribeToBackButton } from '@/platform/backButton';
import { registerAll } from '@/shell/start/registrations';

const PAGE = 'https://transak.example/checkout';
const BACK = 'https://nuvra.example/ramp/return';
const { markOpen, markClosed } = useSheetPayloadStore.getState();

async function openPage() {
  markOpen(SHEET_IDS.RAMP_WEBVIEW);
  const onOrderCreated = jest.fn();
  await render(
    <RampWebView
      widgetUrl={PAGE}
      trustedRedirectUrl={BACK}
      partnerOrderId="own-1"
      onOrderCreated={onOrderCreated}
      onClose={() => undefined}
    />,
  );
  const page = () => screen.getByTestId('ramp.checkout.page').props as Required<NativeProps>;
  const tell = (name: 'onNavigationStateChange' | 'onMessage' | 'onOpenWindow', event: object) =>
    act(async () => page()[name]({ nativeEvent: event, ...event } as never));
  return { tell, onOrderCreated };
}

afterEach(() => markClosed(SHEET_IDS.RAMP_WEBVIEW));

test('the back button goes back a page, but neither under another sheet nor to what has been paid', async () => {
  const goBack = jest.spyOn(jest.requireMock('react-native-webview').WebView.prototype, 'goBack');
  const { tell } = await openPage();
  const closeSheet = jest.fn(() => true);
  const stop = subscribeToBackButton(closeSheet);
  const pressBack = async () => {
    goBack.mockClear();
    await act(async () => void DeviceEventEmitter.emit('hardwareBackPress'));
    return goBack.mock.calls.length > 0 ? 'a page back' : 'closed';
  };
  await tell('onNavigationStateChange', { url: `${PAGE}/identity`, canGoBack: true });
  expect(await pressBack()).toBe('a page back');
  await act(async () => markOpen(SHEET_IDS.NETWORK_STATUS));
  expect(await pressBack()).toBe('closed');
  await act(async () => markClosed(SHEET_IDS.NETWORK_STATUS));
  expect(await pressBack()).toBe('a page back');
  await tell('onMessage', { data: '{"event":"ORDER_CREATED"}', url: PAGE });
  expect(await pressBack()).toBe('closed');
  stop();
});

test('a new window at the return address is the return', async () => {
  const { tell, onOrderCreated } = await openPage();
  await tell('onOpenWindow', { targetUrl: `${BACK}?orderId=7` });
  expect(onOrderCreated).toHaveBeenCalledWith('7');
});

test('signing out forgets who had signed in with a provider, or is not done yet', async () => {
  await openPage();
  // With it, iPhones would keep a second copy of the cookies, and hand it to the next person's page.
  expect(screen.getByTestId('ramp.checkout.page').props).not.toHaveProperty('sharedCookiesEnabled');
  const clearData = jest.fn(async () => undefined);
  const { get } = TurboModuleRegistry;
  jest
    .spyOn(TurboModuleRegistry, 'get')
    .mockImplementation((name) => (name === 'RNCWebViewModule' ? ({ clearData } as never) : get(name)));
  registerAll();
  expect(await clearAfterSignOut()).toEqual([]);
  expect(clearData).toHaveBeenCalledTimes(1);
  clearData.mockRejectedValueOnce(new Error('No WebView installed'));
  expect(await clearAfterSignOut()).toEqual(['payment pages']);
});
