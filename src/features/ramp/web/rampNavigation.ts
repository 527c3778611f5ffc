import { RAMP_HOSTS } from '@/core/sdk/environment';
import type { RampProviderId, RampWidgetSession } from '@/core/sdk/funding/rampRecords';
import { isHttpsUrl, isOnTrustedHost } from '@/core/sdk/trustedHosts';
import { t } from '@/ui/language';

/** What a provider's page says by going to the return address. Without either field it has just come back. */
export interface RampNavigationEvent {
  orderId?: string;
  /** In lower case. */
  status?: string;
}

const ORDER_IDS = ['orderId', 'id', 'transactionId', 'partnerOrderId', 'externalTransactionId'];
const STATUSES = ['status', 'orderStatus', 'transactionStatus'];

/** What an address means, or null when it is not the return address. */
export function parseRampNavigationEvent(url: string, redirectUrl: string): RampNavigationEvent | null {
  const reached = URL.parse(url);
  const expected = URL.parse(redirectUrl);
  if (!reached || !expected || !isSameOrigin(reached, expected)) return null;
  if (reached.pathname !== expected.pathname) return null;
  const first = (names: readonly string[]) =>
    names.map((name) => reached.searchParams.get(name)?.trim()).find(Boolean);
  const orderId = first(ORDER_IDS);
  const status = first(STATUSES)?.toLowerCase();
  return { ...(orderId && { orderId }), ...(status && { status }) };
}

/** Coming back never means that the purchase is done, whatever the address says: the order itself is followed. */
export const getRampOrderLifecycleAction = (_event: RampNavigationEvent): 'created' => 'created';

/** The only address at which the checkout of these providers may end. Throws when the session has no safe one. */
export function resolveRampTrustedRedirectUrl(
  provider: RampProviderId,
  session: RampWidgetSession,
): string | undefined {
  if (provider !== 'onramp' && provider !== 'mercuryo') return undefined;
  const url = URL.parse(session.redirectUrl?.trim() ?? '');
  const isSafe = url && isHttpsUrl(url) && !url.username && !url.password;
  const isExpected =
    provider === 'onramp' || (url?.pathname.endsWith('/ramp/mercuryo/return') && !url.search && !url.hash);
  if (!isSafe || !isExpected) {
    throw new Error(t('ramp.checkout.onrampUnavailable', 'Onramp checkout is temporarily unavailable'));
  }
  return url.href;
}

/** The origin that a payment inside the app may not leave. Throws when its page is not Coinbase's own. */
export function resolveRampTrustedWidgetOrigin(
  provider: RampProviderId,
  { checkoutKind, paymentMethod, widgetUrl }: RampWidgetSession,
): string | undefined {
  if (checkoutKind !== 'coinbase_headless') return undefined;
  const isGuest = /^GUEST_CHECKOUT_(APPLE|GOOGLE)_PAY$/i.test(paymentMethod ?? '');
  if (provider !== 'coinbase' || !isGuest || !isOnTrustedHost(widgetUrl, RAMP_HOSTS.coinbasePay)) {
    throw new Error(t('ramp.checkout.coinbaseUnavailable', 'Coinbase checkout is temporarily unavailable'));
  }
  return new URL(widgetUrl).origin;
}

/** Whether a message comes from where it is expected to. */
export function isTrustedRampMessageSource(source: string | undefined, expected: string): boolean {
  const from = URL.parse(source ?? '');
  const wanted = URL.parse(expected);
  return from !== null && wanted !== null && isSameOrigin(from, wanted);
}

/** Addresses without an origin, such as "about:blank", all say "null". They are not the same. */
const isSameOrigin = (one: URL, other: URL): boolean => one.origin === other.origin && one.origin !== 'null';
