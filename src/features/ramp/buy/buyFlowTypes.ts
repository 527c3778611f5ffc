import type { RampProviderConfig, RampProviderId } from '../catalog/rampTypes';
import type { RampQuote } from '../quotes/rampQuote';
import type {
  FiatDisplayCurrency,
  PaymentMethodPayload,
  RampStateSelectorPayload,
} from '../screens/pickerPayloads';

export type { RampPaymentMethodOption } from '../screens/pickerPayloads';

/** The purchase that an order belongs to. One record serves one checkout and fills as its quote arrives. */
export interface RampTransactionDetails {
  provider: RampProviderId;
  /** The asset's symbol. */
  token: string;
  /** How much of the asset arrives; "" until a quote is known. */
  amount: string;
  fiatAmount: number;
  /** "USD". */
  fiatCurrency: string;
  partnerOrderId: string;
}

type OrderListener = (orderId: string, details: RampTransactionDetails) => void;

/** What a purchase starts from, and whom it tells of its orders. */
export interface BuyFlowOptions {
  /** In a sheet the selectors open as sheets; on a full screen it draws them itself. */
  isSheet?: boolean;
  initialTokenSymbol?: string;
  initialTokenAddress?: string;
  initialTokenDecimals?: number;
  /** A chain key, such as "solana". */
  initialChain?: string;
  initialProvider?: string;
  initialPaymentMethodId?: string;
  lockTokenSelection?: boolean;
  /** Where the asset goes; without it, to the person's own wallet on its chain. */
  targetWalletAddress?: string;
  /** The Cash deposit that the purchase pays into. */
  fundingIntentId?: string;
  /** Begins the purchase's own order ids. */
  partnerOrderPurpose?: string;
  /** Leaves the full screen before a checkout opens over it. */
  dismissSource?: () => Promise<void>;
  onOrderCreated?: OrderListener;
  onOrderCompleted?: OrderListener;
  /** Told when an order is created, and again when it is completed. */
  onWebViewSuccess?: OrderListener;
}

/** An offer to look at before paying. */
export interface BuyFlowReview {
  quote: RampQuote;
  /** What the offer was asked for. It holds for nothing else. */
  fingerprint: string;
  provider: RampProviderId;
  providerConfig?: RampProviderConfig;
  network: string;
  paymentMethodName: string;
  /** "apple_pay", "google_pay", "card" and others. */
  paymentMethodKind?: string;
  /** An ISO time. */
  expiresAt: string;
  /** The purchase's own id. Whoever opens its checkout again gets the same order. */
  partnerOrderId: string;
}

/** Coinbase's limits and terms, shown while its checkout in the app is the way to pay. */
export interface CoinbaseDisclosure {
  isLoading: boolean;
  limitLines: readonly string[];
  /** Why this amount cannot be bought. */
  blockingMessage?: string;
  /** Why the limits are not known. */
  errorMessage?: string;
  termsAccepted: boolean;
  onToggleTermsAccepted: () => void;
}

export type CoinbaseVerificationStep = 'phone' | 'otp' | 'verified';

/** The phone number that Coinbase wants confirmed before it makes an offer. */
export interface CoinbaseVerification {
  step: CoinbaseVerificationStep;
  phoneNumber: string;
  otp: string;
  isSubmitting: boolean;
  errorMessage?: string;
  resendSecondsRemaining: number;
  onPhoneNumberChange: (text: string) => void;
  onOtpChange: (text: string) => void;
  onSendCode: () => void;
  onResendCode: () => void;
  onVerifyCode: () => void;
  /** From the code to the number, which may be wrong, and from there to the amount. */
  onBack: () => void;
}

/** What the amount step shows and does, under the names of its own properties. */
export interface BuyFlowAmountProps {
  /** As typed: "12.5". */
  amount: string;
  onAmountChange: (amount: string) => void;
  quickAmounts: readonly number[];
  onQuickAmountPress: (amount: number) => void;
  fiatCurrency: FiatDisplayCurrency;
  supportedFiatCurrencies: readonly FiatDisplayCurrency[];
  recommendedFiatCurrencyCodes: readonly string[];
  onSelectCurrency: (currency: FiatDisplayCurrency) => void;
  minimumAmount?: number;
  maximumAmount?: number;

  selectedToken?: { symbol: string; networkName?: string; chainId: string; logoURI?: string };
  onPressSelectToken: () => void;
  isTokenSelectionDisabled: boolean;
  isTokenSelectionLoading: boolean;
  tokenSelectionHint?: string;
  tokenSelectionError?: string;

  selectedPaymentMethod?: {
    name: string;
    /** The provider's name. */
    provider?: string;
    backgroundColor?: string;
    /** "apple_pay", "google_pay", "card" and others. */
    presentationKind?: string;
  };
  onPressSelectPaymentMethod: () => void;
  isPaymentMethodDisabled: boolean;
  paymentMethodHint?: string;
  paymentMethodError?: string;

  isRegionStateRequired: boolean;
  regionStateCode?: string;
  regionStateName?: string;
  onPressSelectRegionState: () => void;

  /** What the purchase earns, such as "+50 XP". */
  promoBadge?: string;
  coinbaseDisclosure?: CoinbaseDisclosure;

  /** Asks for an offer to review. From the review it asks for a fresh one. */
  onContinue: () => void;
  isContinueDisabled: boolean;
  /** An offer or a checkout is on its way. */
  isSubmitting: boolean;
  /** Why nobody can pay just now: an earlier payment may have been made. */
  paymentHold?: string;
}

/** All that the buy screen draws and calls. */
export interface BuyFlow extends BuyFlowAmountProps {
  /** Shown in place of the amount while Coinbase wants a phone number. */
  coinbaseVerification?: CoinbaseVerification;

  /** Shown in place of the amount while there is an offer. */
  review?: BuyFlowReview;
  /** Why there is no offer, or why its checkout did not open. */
  reviewErrorMessage?: string;
  /** A new offer is on its way; an old one may still be shown. */
  isReviewing: boolean;
  /** Back from the offer to the amount. */
  closeReview: () => void;
  /** Opens the checkout of the offer. */
  handleBuy: () => Promise<void>;
  /** A checkout is being opened. */
  isBuying: boolean;

  unsupportedRegion: { visible: boolean; region?: string };
  closeUnsupportedRegion: () => void;

  /** The selectors that a full screen draws itself, while they are open. */
  nativeRegionStateSelectorProps?: RampStateSelectorPayload;
  nativePaymentMethodSelectorProps?: PaymentMethodPayload;
}
