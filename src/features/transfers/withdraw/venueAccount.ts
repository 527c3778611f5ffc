import { useAuth } from '@/core/auth/AuthProvider';
import { formatRawAmount } from '@/core/chains/decimalAmounts';
import { POLYGON_STABLECOIN_DECIMALS, POLYGON_USDC_ADDRESS } from '@/core/chains/polygonTokens';
import { findPayingPlace } from '@/core/hyperliquid/cash/bridge';
import { SPOT_USDC } from '@/core/hyperliquid/cash/usdc';
import { useHyperliquidAssetRouter } from '@/core/hyperliquid/cash/useHyperliquidAssetRouter';
import { roomOnBridge } from '@/core/wallet/secure/relay/relayPayment';
import { platformDepositConfig } from '@/features/deposit/entry/depositDestinations';
import type { PredictionPlatform } from '@/features/deposit/entry/fundingTransferParams';
import { t } from '@/ui/language';
import { useRelayQuote } from '../convert/useRelayQuote';
import { isRelayQuoteFresh } from '../relay/checkRelayQuote';
import { payFromPolymarket } from '../relay/payFromVenue';
import { listRelayItems, shouldUseRelayDepositAddressQuote } from '../relay/relayQuoteSteps';
import type { RelayQuote, RelayQuoteRequest } from '../relay/relayRecords';
import type { RelayTransfer } from '../relay/sendOverRelay';
import { HYPERLIQUID_USDC_ADDRESS, SOURCE_CHAIN_ID, SOURCE_CURRENCY } from './withdrawDestinations';

/** One of the person's accounts on a prediction venue, as a payer of transfers over the bridge. */
interface VenueAccount {
  platform: PredictionPlatform;
  address: string;
  /** On Polymarket. */
  walletType?: string | null;
}

const HYPERLIQUID_CHAIN_ID = platformDepositConfig.hyperliquid.destChainId;

/** Of the cash on each venue, in the bridge's counting. */
export const VENUE_CASH_DECIMALS: Readonly<Record<PredictionPlatform, number>> = {
  polymarket: POLYGON_STABLECOIN_DECIMALS,
  hyperliquid: 8,
};

type PayingSide = Pick<
  RelayQuoteRequest,
  'user' | 'originChainId' | 'originCurrency' | 'refundTo' | 'useDepositAddress'
>;

/** The paying side of a quote request. */
export function describePayer({ platform, address: user, walletType }: VenueAccount): PayingSide {
  if (platform === 'hyperliquid') {
    return { user, originChainId: HYPERLIQUID_CHAIN_ID, originCurrency: HYPERLIQUID_USDC_ADDRESS };
  }
  if (!shouldUseRelayDepositAddressQuote(platform, walletType)) {
    return { user, originChainId: SOURCE_CHAIN_ID, originCurrency: SOURCE_CURRENCY };
  }
  // Such a wallet first turns its cash into the dollar that it was made from.
  return {
    user,
    originChainId: SOURCE_CHAIN_ID,
    originCurrency: POLYGON_USDC_ADDRESS,
    refundTo: user,
    useDepositAddress: true,
  };
}

/** Tells how a venue account pays for a quote. */
export function useVenuePayment() {
  const { walletInfo } = useAuth();
  const { mutateAsync: askRelay } = useRelayQuote();
  const exchange = useHyperliquidAssetRouter(walletInfo?.bnbAddress, { enabled: false });
  return (quote: RelayQuote, request: RelayQuoteRequest): Pick<RelayTransfer, 'prepare' | 'pay'> => {
    if (request.originChainId !== HYPERLIQUID_CHAIN_ID) {
      return { pay: ({ noteLeaving }) => payFromPolymarket(quote, request, noteLeaving) };
    }
    return {
      async prepare() {
        const paid = quote.details.currencyIn.amount ?? request.amount;
        const amount = formatRawAmount(paid, VENUE_CASH_DECIMALS.hyperliquid);
        const wanted = findPayingPlace(listRelayItems(quote));
        if (!wanted) return quote;
        const place = await exchange.getReadyForBridge(amount, wanted);
        if (place === wanted && isRelayQuoteFresh(quote)) return quote;
        const originCurrency = place === wanted ? request.originCurrency : SPOT_USDC;
        return requireAsGood(await askRelay({ ...request, originCurrency }), quote, request);
      },
    };
  };
}

/** The person has read what arrives. Prices change a little while their money is moved. */
function requireAsGood(quote: RelayQuote, agreed: RelayQuote, request: RelayQuoteRequest): RelayQuote {
  const arriving = ({ details: { currencyOut } }: RelayQuote) => BigInt(currencyOut.amount ?? 0);
  const room = roomOnBridge(request.destinationChainId, request.destinationCurrency, arriving(agreed));
  if (arriving(quote) + room >= arriving(agreed)) return quote;
  throw new Error(t('relay.priceChanged', 'The price has changed. Check it and confirm again.'));
}
