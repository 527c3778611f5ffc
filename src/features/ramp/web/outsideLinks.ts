import { openLink, openPageOverApp } from '@/platform/links';
import type { WebViewRequest } from '@/platform/webViewProps';

/** Sign-in pages that refuse to work inside an app, and Google Pay. */
const EXTERNAL_AUTH_HOSTS = ['accounts.google.com', 'pay.google.com', 'appleid.apple.com'];

export const isExternalAuthHost = (host: string): boolean =>
  EXTERNAL_AUTH_HOSTS.some((known) => host === known || host.endsWith(`.${known}`));

/** A document that a page writes itself. */
export const isInternalDocumentUrl = (url: string): boolean =>
  url === 'about:blank' || url === 'about:srcdoc';

export const isContactLink = (url: string): boolean => /^(mailto|tel):/i.test(url);

/** Whether an address must leave the checkout page for the device's own apps. */
export function shouldOpenExternalUrl(url: string, request?: WebViewRequest): boolean {
  if (url === '' || isInternalDocumentUrl(url)) return false;
  if (isContactLink(url)) return true;
  const isOfTheFrame = request && !request.isTopFrame;
  if (isOfTheFrame && !['click', 'formsubmit'].includes(request.navigationType)) return false;
  return isExternalAuthHost(URL.parse(url)?.hostname ?? '');
}

/** A failure to open it changes nothing for the checkout. */
export const openOutside = (url: string): void =>
  void (isContactLink(url) ? openLink(url) : openPageOverApp(url));
