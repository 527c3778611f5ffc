import { useEffect, useEffectEvent, useImperativeHandle, useRef, useState } from 'react';
import { WebView as NativeWebView } from 'react-native-webview';
import { subscribeToBackButton } from './backButton';
import { openPageOverApp } from './links';
import { openAppOfLink } from './webViewLinks';
import type { WebViewProps, WebViewRequest } from './webViewProps';

export type {
  WebViewFailure,
  WebViewHandle,
  WebViewMessage,
  WebViewProps,
  WebViewRequest,
} from './webViewProps';

/** Somebody else's page. Its cookies and storage are kept, so that people stay signed in with a provider. */
export function WebView({
  ref,
  url,
  isAllowed,
  onMessage,
  onLoadStart,
  onLoad,
  onAddress,
  onNewWindow,
  onError,
  injectedScript,
  takesBackButton = false,
  scrollEnabled = true,
  style,
  testID,
}: WebViewProps) {
  const view = useRef<NativeWebView>(null);
  useImperativeHandle(ref, () => ({
    post: (text) => view.current?.postMessage(text),
    reload: () => view.current?.reload(),
  }));

  // Android tells of a page only once its server has answered.
  const tellFirst = useEffectEvent((first: string) => onLoadStart?.(first));
  useEffect(() => tellFirst(url), [url]);

  const [history, setHistory] = useState({ canGoBack: false });
  // Whatever the page stands in listens, too, and the newest listener is asked first: so this one begins anew with each page.
  useEffect(() => {
    if (!takesBackButton || !history.canGoBack) return;
    return subscribeToBackButton(() => {
      view.current?.goBack();
      return true;
    });
  }, [takesBackButton, history]);

  const openApp = async (link: string) => {
    const page = await openAppOfLink(link);
    if (page) view.current?.injectJavaScript(`location.href = ${JSON.stringify(page)}; true;`);
  };

  const hasFailed = useRef(false);
  const lastRefused = useRef<string>(undefined);
  const mayLoad = (address: string, request: WebViewRequest): boolean => {
    const isWanted = isAllowed(address, request);
    if (isWanted && isPage(address)) return true;
    if (isWanted) void openApp(address);
    lastRefused.current = address;
    return false;
  };

  return (
    <NativeWebView<object>
      ref={view}
      source={{ uri: url }}
      style={style}
      testID={testID}
      // What is not on this list would open in the system's browser before the gate is asked.
      originWhitelist={['*']}
      onShouldStartLoadWithRequest={({ url: address, isTopFrame, navigationType }) =>
        // Android asks only about the top frame, and leaves out both fields.
        mayLoad(address, { isTopFrame: isTopFrame !== false, navigationType: navigationType ?? 'other' })
      }
      onLoadStart={({ nativeEvent: { url: address, loading } }) => {
        // Android doesn't wait long for the gate's answer, and then loads the page after all.
        if (address === lastRefused.current) {
          lastRefused.current = undefined;
          view.current?.stopLoading();
          view.current?.goBack();
          return;
        }
        // It also reports addresses that a page gives itself without loading.
        if (loading) {
          hasFailed.current = false;
          onLoadStart?.(address);
        }
        onAddress?.(address);
      }}
      // A page that gives itself an address while it loads would never be reported as loaded.
      onLoadProgress={({ nativeEvent: { progress, url: address } }) => {
        if (progress === 1 && !hasFailed.current) onLoad?.(address);
      }}
      onNavigationStateChange={({ canGoBack }) => setHistory({ canGoBack })}
      // Without this, it would take the place of the page that opens it.
      onOpenWindow={({ nativeEvent: { targetUrl } }) => {
        if (onNewWindow?.(targetUrl) || targetUrl.startsWith('about:')) return;
        void (isPage(targetUrl) ? openPageOverApp(targetUrl) : openApp(targetUrl));
      }}
      onLoad={({ nativeEvent }) => onLoad?.(nativeEvent.url)}
      onMessage={({ nativeEvent }) =>
        onMessage?.({ data: nativeEvent.data, sourceUrl: nativeEvent.url ?? '' })
      }
      onError={({ nativeEvent }) => {
        hasFailed.current = true;
        onError?.({ description: nativeEvent.description ?? '' });
      }}
      onHttpError={({ nativeEvent: { description, statusCode } }) =>
        onError?.({ description: description ?? '', status: statusCode })
      }
      onRenderProcessGone={() => onError?.({ description: '' })}
      injectedJavaScript={injectedScript}
      injectedJavaScriptBeforeContentLoaded={injectedScript}
      javaScriptCanOpenWindowsAutomatically
      domStorageEnabled
      thirdPartyCookiesEnabled
      allowsInlineMediaPlayback
      paymentRequestEnabled
      mixedContentMode="never"
      scrollEnabled={scrollEnabled}
      bounces={scrollEnabled}
      overScrollMode={scrollEnabled ? 'content' : 'never'}
      nestedScrollEnabled
      // The screen around it says what is going on.
      renderLoading={nothing}
      renderError={nothing}
    />
  );
}

const nothing = () => <></>;
const isPage = (address: string): boolean => /^(https?|about|blob|data):/i.test(address);
