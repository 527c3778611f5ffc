import type { Context } from 'hono';
import type { PageMishap } from './pageMishaps.ts';

/**
 * What every page of a provider begins with. `tellApp(message)` posts to the app and `hearApp(listener)` gets what it
 * answers, in its web view as in a browser's frame. `goTo(address)` leaves the page. A web view watches where its page
 * goes. A browser's frame does not, so there this script asks the app before the page leaves, and reports each page.
 * `askServer('pay')` posts to the page's own address.
 */
const bridgeScript = (timesTold: number): string => `<script>
const isInFrame = !window.ReactNativeWebView && parent !== window;
const tellApp = (message) => {
  for (let time = 0; time < ${timesTold}; time += 1)
    (window.ReactNativeWebView ?? parent).postMessage(JSON.stringify(message), '*');
};
const hearApp = (listener) => {
  const hear = ({ source, data }) => (!source || source === parent) && !data?.nuvraFrame && listener(data);
  // Android tells the document, the others the window.
  for (const target of [window, document]) target.addEventListener('message', hear);
};
const report = (nuvraFrame, url = location.href, navigationType = 'other') =>
  isInFrame && parent.postMessage({ nuvraFrame, url, navigationType }, '*');
const goTo = (address, navigationType) => {
  const url = new URL(address, location.href).href;
  if (isInFrame) report('leaving', url, navigationType);
  else location.href = url;
};
const askServer = async (what, body = {}) =>
  (await fetch(location.pathname + '/' + what, { method: 'POST', body: JSON.stringify(body) })).json();
if (isInFrame) {
  report('loading');
  addEventListener('load', () => report('loaded'));
  addEventListener('message', ({ source, data }) => {
    if (source === parent && data?.nuvraFrame === 'answer' && data.isAllowed) location.href = data.url;
  });
  addEventListener('click', (event) => {
    const link = event.target.closest('a[href]');
    if (!link) return;
    event.preventDefault();
    goTo(link.href, 'click');
  });
}
</script>`;

export interface FramedPage {
  title: string;
  body: string;
  /** Runs after the body, with the functions above. */
  script?: string;
  mishap?: PageMishap;
  status?: 200 | 404;
}

/** Answers with a page that the app can show. The app's own page is isolated, and takes only frames with these headers. */
export function framedPage(c: Context, page: FramedPage): Response {
  const { title, body, script = '', mishap, status = 200 } = page;
  const timesTold = mishap === 'silent' ? 0 : mishap === 'repeating' ? 2 : 1;
  const leave = mishap === 'leaving' ? `goTo('//elsewhere.localhost:' + location.port + '/elsewhere');` : '';
  const html = `<!doctype html><html lang="en"><head><meta charset="utf-8">
<meta name="viewport" content="width=device-width"><title>${title}</title><style>${STYLE}</style>
${bridgeScript(timesTold)}</head><body>${body}<script type="module">${leave}${script}</script></body></html>`;
  return c.html(html, status, {
    'cross-origin-embedder-policy': 'credentialless',
    'cross-origin-resource-policy': 'cross-origin',
  });
}

const STYLE = `
* { box-sizing: border-box }
html { background: Canvas }
:root { color-scheme: light dark }
body { font: 17px/1.5 system-ui; margin: 0 auto; max-width: 28rem; padding: 1.5rem 1rem }
button { font: inherit; width: 100%; min-height: 48px; margin-top: .75rem; border: 0; border-radius: 12px }
button.pay { color: #fff; background: #0a6b4f }`;
