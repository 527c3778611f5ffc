import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { WebView as NativeWebView } from 'react-native-webview';
import { openLink } from './links';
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
  onError,
  injectedScript,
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

  const lastRefused = useRef<string>(undefined);
  const mayLoad = (address: string, request: WebViewRequest): boolean => {
    const isWanted = isAllowed(address, request);
    if (isWanted && isPage(address)) return true;
    // A bank's own app, for example.
    if (isWanted) void openLink(address);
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
        if (loading) onLoadStart?.(address);
        onAddress?.(address);
      }}
      onLoad={({ nativeEvent }) => onLoad?.(nativeEvent.url)}
      onMessage={({ nativeEvent }) =>
        onMessage?.({ data: nativeEvent.data, sourceUrl: nativeEvent.url ?? '' })
      }
      onError={({ nativeEvent }) => onError?.({ description: nativeEvent.description ?? '' })}
      onHttpError={({ nativeEvent: { description, statusCode } }) =>
        onError?.({ description: description ?? '', status: statusCode })
      }
      onRenderProcessGone={() => onError?.({ description: '' })}
      injectedJavaScript={injectedScript}
      injectedJavaScriptBeforeContentLoaded={injectedScript}
      setSupportMultipleWindows={false}
      javaScriptCanOpenWindowsAutomatically
      domStorageEnabled
      thirdPartyCookiesEnabled
      sharedCookiesEnabled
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
