import { IS_LOCAL_BACKEND, SERVER_URL } from '@/core/sdk/environment';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { isHttpsUrl } from '@/core/sdk/trustedHosts';
import { noteOwner } from '@/core/session/owner';
import { resolveRampTrustedRedirectUrl } from '@/features/ramp/web/rampNavigation';
import { dismissSheet, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { showErrorToast } from '@/ui/feedback/showToast';

/** Where Mercuryo lets people try its checkout. The app's own sandbox plays it on a host beside the backend. */
const MERCURYO_SANDBOX_ORIGIN =
  process.env.EXPO_PUBLIC_MERCURYO_SANDBOX_ORIGIN ||
  (IS_LOCAL_BACKEND
    ? new URL(SERVER_URL).origin.replace('//localhost', '//mercuryo.localhost')
    : 'https://sandbox-exchange.mrcr.io');

/** Throws unless the page and the address that it returns to are safe. */
export async function getMercuryoSandboxPreview(sdk: Pick<NuvraSDK, 'ramp'>) {
  const session = await sdk.ramp.createWidgetUrl({
    provider: 'mercuryo',
    acceptedTerms: true,
    widgetParams: { sandboxPreview: true },
  });
  const url = URL.parse(session.widgetUrl);
  const isExpected =
    session.provider === 'mercuryo' &&
    url !== null &&
    isHttpsUrl(url) &&
    url.origin === URL.parse(MERCURYO_SANDBOX_ORIGIN)?.origin &&
    url.username === '' &&
    url.password === '';
  if (!isExpected) throw new Error('Mercuryo returned an invalid sandbox preview');
  return {
    widgetUrl: url.href,
    trustedRedirectUrl: resolveRampTrustedRedirectUrl('mercuryo', session),
    providerName: 'Mercuryo Sandbox',
  };
}

/** Shows Mercuryo's test page as people see its checkout. Never fails: a toast tells what went wrong. */
export async function openMercuryoPreview(sdk: NuvraSDK | null, userId: unknown): Promise<void> {
  if (!sdk || !userId) return showErrorToast('Sign in to preview Mercuryo sandbox');
  const owner = noteOwner();
  try {
    const preview = await getMercuryoSandboxPreview(sdk);
    if (!owner.isCurrent()) return;
    const onClose = () => void dismissSheet(SHEET_IDS.RAMP_WEBVIEW).catch(() => undefined);
    await presentSheet(SHEET_IDS.RAMP_WEBVIEW, { ...preview, onClose });
  } catch (error) {
    if (!owner.isCurrent()) return;
    showErrorToast(error instanceof Error ? error.message : 'Sandbox preview is unavailable');
  }
}
