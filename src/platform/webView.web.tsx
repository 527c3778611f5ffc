import { useEffect, useEffectEvent, useImperativeHandle, useRef } from 'react';
import { View } from 'react-native';
import type { WebViewProps } from './webViewProps';

/**
 * A browser neither tells where a foreign frame goes nor lets anybody stop it. The sandbox's pages carry a script that
 * asks the gate and reports each page; real ones don't, so with them only messages and the end of a load are heard.
 */
export function WebView({
  ref,
  url,
  isAllowed,
  onMessage,
  onLoadStart,
  onLoad,
  onAddress,
  title,
  style,
  testID,
}: WebViewProps) {
  const frame = useRef<HTMLIFrameElement>(null);
  const address = useRef(url);
  useImperativeHandle(ref, () => ({
    post: (text) => frame.current?.contentWindow?.postMessage(text, new URL(url).origin),
    reload: () => {
      if (frame.current) frame.current.src = address.current;
    },
  }));

  const begin = useEffectEvent((first: string) => {
    address.current = first;
    onLoadStart?.(first);
  });
  useEffect(() => begin(url), [url]);

  const hear = useEffectEvent(({ source, origin, data }: MessageEvent<unknown>) => {
    const page = frame.current?.contentWindow;
    if (!page || source !== page) return;
    const notice = readNotice(data);
    if (!notice) {
      onMessage?.({
        data: typeof data === 'string' ? data : JSON.stringify(data ?? null),
        sourceUrl: origin,
      });
    } else if (notice.nuvraFrame === 'leaving') {
      const { url: target, navigationType } = notice;
      const isAllowedTo = isAllowed(target, { isTopFrame: true, navigationType });
      page.postMessage({ nuvraFrame: 'answer', url: target, isAllowed: isAllowedTo }, origin);
    } else if (URL.parse(notice.url)?.origin === origin) {
      // A page speaks only for its own origin.
      address.current = notice.url;
      if (notice.nuvraFrame === 'loading') onLoadStart?.(notice.url);
      else onLoad?.(notice.url);
      onAddress?.(notice.url);
    }
  });
  useEffect(() => {
    const listener = (event: MessageEvent<unknown>) => hear(event);
    window.addEventListener('message', listener);
    return () => window.removeEventListener('message', listener);
  }, []);

  return (
    <View style={style}>
      <iframe
        ref={frame}
        src={url}
        title={title}
        data-testid={testID}
        style={{ border: 0, width: '100%', height: '100%' }}
        // It may do all that a checkout needs, but not lead the app's own page away.
        sandbox="allow-scripts allow-same-origin allow-forms allow-modals allow-popups allow-popups-to-escape-sandbox"
        allow="payment; camera; microphone; clipboard-write; publickey-credentials-get"
        onLoad={() => onLoad?.(address.current)}
      />
    </View>
  );
}

/** What the bridge script of a page in the frame says about itself. */
interface FrameNotice {
  nuvraFrame: 'loading' | 'loaded' | 'leaving';
  url: string;
  navigationType: string;
}

function readNotice(data: unknown): FrameNotice | undefined {
  if (typeof data !== 'object' || data === null || !('nuvraFrame' in data) || !('url' in data)) return;
  const { nuvraFrame, url } = data;
  const isKnown = nuvraFrame === 'loading' || nuvraFrame === 'loaded' || nuvraFrame === 'leaving';
  if (!isKnown || typeof url !== 'string') return;
  return {
    nuvraFrame,
    url,
    navigationType: 'navigationType' in data ? String(data.navigationType) : 'other',
  };
}
