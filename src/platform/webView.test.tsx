import { act, render, screen } from '@testing-library/react';
import { createRef } from 'react';
import { WebView } from './webView';
import type { WebViewHandle, WebViewProps } from './webViewProps';

const ORIGIN = 'https://pay.example';

function show(props: Partial<WebViewProps> = {}) {
  const seen: unknown[][] = [];
  const note =
    (name: string) =>
    (...values: unknown[]) =>
      void seen.push([name, ...values]);
  const ref = createRef<WebViewHandle>();
  render(
    <WebView
      ref={ref}
      url={`${ORIGIN}/checkout`}
      title="Payment"
      isAllowed={() => true}
      onMessage={note('message')}
      onLoadStart={note('start')}
      onLoad={note('load')}
      onAddress={note('address')}
      {...props}
    />,
  );
  const frame = screen.getByTitle<HTMLIFrameElement>('Payment');
  const page = frame.contentWindow;
  if (!page) throw new Error('The frame has no page');
  const posted = jest.spyOn(page, 'postMessage').mockImplementation(() => undefined);
  const hear = (data: unknown, { source = page as MessageEventSource, origin = ORIGIN } = {}) =>
    act(() => window.dispatchEvent(new MessageEvent('message', { data, source, origin })));
  return { seen, hear, posted, frame, ref };
}

it('hears only the page in its own frame, and says from which origin', () => {
  const { seen, hear } = show();
  hear('{"event":"paid"}', { source: window });
  hear('{"event":"paid"}');
  hear({ event: 'paid' }, { origin: 'https://evil.example' });
  expect(seen).toEqual([
    ['start', `${ORIGIN}/checkout`],
    ['message', { data: '{"event":"paid"}', sourceUrl: ORIGIN }],
    ['message', { data: '{"event":"paid"}', sourceUrl: 'https://evil.example' }],
  ]);
});

it('believes what a page says of its address only on the page’s own origin', () => {
  const { seen, hear } = show();
  seen.length = 0;
  hear({ nuvraFrame: 'loading', url: `${ORIGIN}/next` }, { origin: 'https://evil.example' });
  expect(seen).toEqual([]);
  hear({ nuvraFrame: 'loading', url: `${ORIGIN}/next` });
  hear({ nuvraFrame: 'loaded', url: `${ORIGIN}/next` });
  expect(seen).toEqual([
    ['start', `${ORIGIN}/next`],
    ['address', `${ORIGIN}/next`],
    ['load', `${ORIGIN}/next`],
    ['address', `${ORIGIN}/next`],
  ]);
});

it('asks the gate for a page that wants to leave, and answers that page alone', () => {
  const isAllowed = jest.fn((url: string) => url.startsWith(ORIGIN));
  const { hear, posted } = show({ isAllowed });
  hear({ nuvraFrame: 'leaving', url: 'https://evil.example/', navigationType: 'click' });
  hear({ nuvraFrame: 'leaving', url: `${ORIGIN}/next` });
  expect(isAllowed.mock.calls).toEqual([
    ['https://evil.example/', { isTopFrame: true, navigationType: 'click' }],
    [`${ORIGIN}/next`, { isTopFrame: true, navigationType: 'other' }],
  ]);
  expect(posted.mock.calls).toEqual([
    [{ nuvraFrame: 'answer', url: 'https://evil.example/', isAllowed: false }, ORIGIN],
    [{ nuvraFrame: 'answer', url: `${ORIGIN}/next`, isAllowed: true }, ORIGIN],
  ]);
});

it('posts only to the origin that it was opened with, and cannot be led away by its page', () => {
  const { posted, ref, frame } = show();
  ref.current?.post('quote');
  expect(posted).toHaveBeenCalledWith('quote', ORIGIN);
  expect(frame.getAttribute('sandbox')).not.toContain('top-navigation');
});
