import { openLink } from './links';

/**
 * Opens a link of a page in the app that it belongs to, such as a bank's. Android's own form of such links may name a page
 * for phones without that app: this is the answer, for the view to show.
 */
export async function openAppOfLink(address: string): Promise<string | undefined> {
  const [, rest, settings] = address.match(/^intent:([^#]*)#Intent;(.*)$/is) ?? [];
  if (rest === undefined || settings === undefined) {
    await openLink(address);
    return;
  }
  const given = new URLSearchParams(settings.replaceAll('+', '%2B').replaceAll(';', '&'));
  const scheme = given.get('scheme');
  if (await openLink(scheme ? `${scheme}:${rest}` : rest)) return;
  const page = given.get('S.browser_fallback_url');
  if (page && /^https:/i.test(page)) return page;
  const app = given.get('package');
  if (app) await openLink(`market://details?id=${app}`);
}
