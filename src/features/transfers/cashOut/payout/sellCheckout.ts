import { captureHandledError } from '@/core/analytics';
import { env, RAMP_HOSTS } from '@/core/sdk/environment';
import type { RampService } from '@/core/sdk/funding/RampService';
import { isHttpsUrl, isOnTrustedHost } from '@/core/sdk/trustedHosts';
import { noteOwner } from '@/core/session/owner';
import { buildRampWidgetParams } from '@/features/ramp/catalog/rampRequests';
import type { RampQuote } from '@/features/ramp/quotes/rampQuote';
import type { SellDepositPayload } from '@/features/ramp/web/rampWebViewPayload';
import { dismissSheet, presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { useSheetPayloadStore } from '@/frame/sheets/sheetStore';
import { t } from '@/ui/language';
import { reasonOf } from '../failures';
import type { PayoutRoute } from './payoutRoute';
import { readSellDeposit } from './sellDeposit';
import { settleDeposit } from './settleDeposit';

/** How a checkout ended. "uncertain": USDC may be on its way. */
export type PayoutOutcome =
  | { kind: 'submitted'; cashOutId: string; cryptoAmount: number }
  | { kind: 'incomplete' | 'uncertain'; reason: string };

interface SellCheckout {
  ramp: RampService;
  route: PayoutRoute;
  /** The user's id. */
  account: string;
  /** The person's EVM address. */
  sender: string;
  cashOutId: string;
  /** Whole USDC, as decimal text. */
  usdcAmount: string;
  quote: RampQuote;
  /** Whether the screen is still there that the page would open over. */
  isWanted(): boolean;
  /** Called once. */
  onOutcome(outcome: PayoutOutcome): void;
}

/** What MoonPay calls USDC on Base. */
export const payoutAssetCode = ({ asset }: PayoutRoute): string =>
  asset?.providerCode || asset?.symbol || 'USDC';

/**
 * Opens MoonPay's page, on which the person chooses their bank. When the page asks for the USDC, it is sent. Settles
 * once the page is shown; what comes of it is told to `onOutcome`.
 */
export async function openSellCheckout(checkout: SellCheckout): Promise<void> {
  const { cashOutId, onOutcome } = checkout;
  const owner = noteOwner();
  let hasEnded = false;
  let hasDepositStarted = false;
  /** The first request is the only one: whatever the page asks for later gets its answer. */
  let handling: Promise<unknown> | undefined;
  const end = (outcome: PayoutOutcome) => {
    if (hasEnded) return;
    hasEnded = true;
    onOutcome(outcome);
  };
  const endWithoutDeposit = (reason: string) => {
    if (!hasDepositStarted) end({ kind: 'incomplete', reason });
  };
  const close = () => void dismissSheet(SHEET_IDS.RAMP_WEBVIEW).catch(() => undefined);
  const leave = () => {
    endWithoutDeposit(
      t(
        'cashOut.checkout.left',
        'Checkout is incomplete. Continue to MoonPay to select your bank. Your USDC is in Assets.',
      ),
    );
    close();
  };

  async function handleDeposit(request: SellDepositPayload): Promise<void> {
    try {
      owner.assertCurrent();
      if (hasEnded) throw new Error(t('cashOut.checkout.ended', 'This checkout has ended.'));
      const currencyCode = payoutAssetCode(checkout.route);
      const expected = readSellDeposit(request, { cashOutId, currencyCode });
      hasDepositStarted = true;
      await settleDeposit({ ...checkout, expected });
      end({ kind: 'submitted', cashOutId, cryptoAmount: Number(expected.amount) });
      close();
    } catch (error) {
      const reason = reasonOf(error) ?? t('cashOut.deposit.failed', 'MoonPay deposit could not be verified.');
      end({ kind: hasDepositStarted ? 'uncertain' : 'incomplete', reason });
      // The page shows it.
      throw new Error(reason);
    }
  }

  try {
    const returnUrl = `${env.WEB_DOMAIN}/ramp/moonpay/sell-return`;
    const widgetUrl = await owner.settle(createSellPage(checkout, returnUrl));
    if (!checkout.isWanted()) {
      throw new Error(
        t(
          'cashOut.checkout.interrupted',
          'Checkout was interrupted. Reopen Cash out to continue with your USDC in Assets.',
        ),
      );
    }
    if (useSheetPayloadStore.getState().openSheets.has(SHEET_IDS.RAMP_WEBVIEW)) {
      throw new Error(
        t('cashOut.checkout.busy', 'A checkout is already open. Close it before starting another.'),
      );
    }
    await presentSheet(SHEET_IDS.RAMP_WEBVIEW, {
      widgetUrl,
      trustedWidgetOrigin: new URL(widgetUrl).origin,
      trustedRedirectUrl: returnUrl,
      partnerOrderId: cashOutId,
      providerName: 'MoonPay',
      onSellDepositRequested(request) {
        handling ??= handleDeposit(request);
        return handling;
      },
      onClose: leave,
      onRetryCheckout: leave,
      onError(reason) {
        if (hasDepositStarted) return;
        endWithoutDeposit(reason);
        close();
      },
      onSheetDidDismiss: () =>
        endWithoutDeposit(
          t(
            'cashOut.checkout.closed',
            'Checkout closed before a deposit. Your USDC is in Assets; continue to MoonPay when ready.',
          ),
        ),
    });
  } catch (error) {
    captureHandledError(error, {
      location: 'funding.cashOut.moonpayCheckout',
      level: 'warning',
      tags: { feature: 'funding', flow: 'cash-out', platform: 'android' },
    });
    endWithoutDeposit(
      reasonOf(error) ?? t('cashOut.checkout.notStarted', 'MoonPay checkout could not start.'),
    );
  }
}

/** The address of MoonPay's page for this sale. Throws unless it is one of MoonPay's own. */
async function createSellPage(
  { ramp, route, sender, cashOutId, usdcAmount, quote }: SellCheckout,
  returnUrl: string,
): Promise<string> {
  const { widgetUrl } = await ramp.createWidgetUrl({
    provider: 'moonpay',
    acceptedTerms: true,
    quoteId: quote.quoteId,
    widgetParams: buildRampWidgetParams({
      direction: 'sell',
      walletAddress: sender,
      fiatCurrency: route.fiatCurrency,
      fiatAmount: quote.fiatAmount ?? quote.breakdown?.receive?.amount ?? 0,
      cryptoCurrency: payoutAssetCode(route),
      cryptoAmount: quote.cryptoAmount ?? usdcAmount,
      network: route.asset?.network,
      paymentMethod: route.method?.id,
      partnerOrderId: cashOutId,
      quoteId: quote.quoteId,
      countryCode: route.countryCode,
      stateCode: route.stateCode,
      redirectUrl: returnUrl,
    }),
  });
  const page = URL.parse(widgetUrl);
  // Only the sandbox's pages have a port.
  const isTrusted =
    page !== null &&
    isOnTrustedHost(page, RAMP_HOSTS.moonPaySell) &&
    (page.protocol !== 'https:' || page.port === '');
  if (!isTrusted) {
    throw new Error(t('cashOut.checkout.untrusted', 'MoonPay returned an untrusted checkout URL.'));
  }
  const back = URL.parse(returnUrl);
  if (!back || !isHttpsUrl(back) || back.username || back.password) {
    throw new Error(t('cashOut.checkout.noReturn', 'MoonPay requires a trusted HTTPS return URL.'));
  }
  return page.href;
}
