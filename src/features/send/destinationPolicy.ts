import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { type CashCandidate, isPredictionCashToken } from '@/core/assets/portfolio/predictionCash';
import { isNativeGasToken } from '@/core/chains/nativeTokens';
import { POLYGON_NATIVE_USDC_ADDRESS } from '@/core/chains/polygonTokens';
import { POLYMARKET_CONTRACTS } from '@/core/chains/venue/polymarket';
import { APP_CHAIN } from '@/core/sdk/chains';
import { t } from '@/ui/language';
import { isOwnCashAccount, isSameAddressOnChain } from './recipient/recipientInput';
import {
  RECIPIENT_KIND,
  SEND_DESTINATION_BEHAVIOR,
  SEND_DESTINATION_CLASS,
  type SendDestinationClass,
  type SendRecipient,
} from './sendTypes';

type BlockedReason =
  | 'MISSING_CONTEXT'
  | 'TOKEN_CHAIN_MISMATCH'
  | 'MANAGED_ADDRESS_MISMATCH'
  | 'PREDICTION_MARKETS_REQUIRES_POLYGON'
  | 'PREDICTION_MARKETS_UNSUPPORTED_ASSET';

/** What becomes of a token on its way to a recipient. */
export type SendDestinationPolicy =
  | {
      behavior: typeof SEND_DESTINATION_BEHAVIOR.BLOCKED;
      destinationClass: SendDestinationClass;
      reason: BlockedReason;
      message: string;
    }
  | {
      behavior: typeof SEND_DESTINATION_BEHAVIOR.DIRECT | typeof SEND_DESTINATION_BEHAVIOR.CONVERSION;
      destinationClass: SendDestinationClass;
      /** What the recipient gets. */
      receiveSymbol: string;
    };

export interface SendDestination {
  recipient?: SendRecipient | null;
  token?: PortfolioToken | null;
  chain?: string | null;
  /** The person's own account on the prediction venue. */
  polymarketProxyAddress?: string | null;
}

/** Everybody takes any token as it is, but for the person's own account on the venue. */
export function classifySendDestinationPolicy(destination: SendDestination): SendDestinationPolicy {
  const { recipient, token, chain, polymarketProxyAddress } = destination;
  const { ORDINARY } = SEND_DESTINATION_CLASS;
  if (!recipient || !token || !chain) {
    const message = t('send.blocked.context', 'Choose an asset, network, and recipient before continuing.');
    return block(ORDINARY, 'MISSING_CONTEXT', message);
  }
  if (token.chainID !== chain) return block(ORDINARY, 'TOKEN_CHAIN_MISMATCH', describeChainMismatch());
  const isOwnAccount = isOwnCashAccount(recipient.address, polymarketProxyAddress);
  if (isOwnAccount || recipient.kind === RECIPIENT_KIND.PREDICTION_MARKETS) {
    return classifyOwnAccount(token, isOwnAccount, recipient.chain);
  }
  return {
    behavior: SEND_DESTINATION_BEHAVIOR.DIRECT,
    destinationClass: ORDINARY,
    receiveSymbol: token.symbol,
  };
}

export const describeChainMismatch = () =>
  t('send.blocked.chain', 'The selected asset does not belong to the selected network.');

/** That account exists on Polygon only. It takes pUSD, and what can be converted into it. */
function classifyOwnAccount(
  token: PortfolioToken,
  isVerified: boolean,
  recipientChain: string,
): SendDestinationPolicy {
  const { PREDICTION_MARKETS } = SEND_DESTINATION_CLASS;
  const { DIRECT, CONVERSION } = SEND_DESTINATION_BEHAVIOR;
  if (!isVerified) {
    const message = t(
      'send.blocked.account',
      'The Prediction Markets destination could not be verified for this account.',
    );
    return block(PREDICTION_MARKETS, 'MANAGED_ADDRESS_MISMATCH', message);
  }
  if (token.chainID !== APP_CHAIN.POLYGON || recipientChain !== APP_CHAIN.POLYGON) {
    const message = t('send.blocked.polygonOnly', 'Prediction Markets can receive funds only on Polygon.');
    return block(PREDICTION_MARKETS, 'PREDICTION_MARKETS_REQUIRES_POLYGON', message);
  }
  const arrival = { destinationClass: PREDICTION_MARKETS, receiveSymbol: 'pUSD' };
  const isAt = (contract: string) => isSameAddressOnChain(token.address, contract, APP_CHAIN.POLYGON);
  if (isAt(POLYMARKET_CONTRACTS.PUSD)) return { behavior: DIRECT, ...arrival };
  if (
    isAt(POLYMARKET_CONTRACTS.USDCE) ||
    isAt(POLYGON_NATIVE_USDC_ADDRESS) ||
    isNativePolygonSendToken(token)
  ) {
    return { behavior: CONVERSION, ...arrival };
  }
  const message = t(
    'send.blocked.asset',
    'Choose pUSD, Polygon USDC, USDC.e, or POL for Prediction Markets.',
  );
  return block(PREDICTION_MARKETS, 'PREDICTION_MARKETS_UNSUPPORTED_ASSET', message);
}

const block = (destinationClass: SendDestinationClass, reason: BlockedReason, message: string) => ({
  behavior: SEND_DESTINATION_BEHAVIOR.BLOCKED,
  destinationClass,
  reason,
  message,
});

type TokenRow = Pick<PortfolioToken, 'chainID' | 'address'>;

export function isNativePolygonSendToken(
  token: TokenRow & Pick<PortfolioToken, 'is_native' | 'extensions'>,
): boolean {
  if (token.chainID !== APP_CHAIN.POLYGON) return false;
  const asset = token.extensions?.assetKeyV2;
  const isNativeAsset = asset?.chain === APP_CHAIN.POLYGON && asset.kind === 'native';
  return isNativeAsset || isNativeGasToken(token, APP_CHAIN.POLYGON);
}

/** Prediction cash among the rows of a portfolio: it lies in the venue's account, and no wallet can send it. */
export const isProxyBackedPredictionCashToken = (
  token: TokenRow & CashCandidate,
  proxyAddress: string | null | undefined,
): boolean =>
  isPredictionCashToken(token) ||
  (token.chainID === APP_CHAIN.POLYGON && isOwnCashAccount(token.address, proxyAddress));
