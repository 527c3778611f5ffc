import type { ReactNode } from 'react';
import type { SHEET_IDS } from '@/frame/sheets/sheetIds';
import type { RampProviderId } from '../catalog/rampTypes';

// What the pickers are opened with. Light: whoever opens one needs nothing else of it.

/** A currency that people pay in. */
export interface FiatDisplayCurrency {
  /** "USD". */
  code: string;
  /** "$". */
  symbol: string;
  name: string;
  /** An emoji. */
  flag: string;
}

export interface CurrencyPickerPayload {
  supportedFiatCurrencies: readonly FiatDisplayCurrency[];
  currentCurrency?: FiatDisplayCurrency;
  /** These come first. */
  recommendedCurrencyCodes?: readonly string[];
  onSelectCurrency: (currency: FiatDisplayCurrency) => void;
  /** Runs when the picker is closed without a choice. */
  onClose?: () => void;
}

/** One way to pay, as the list shows it. */
export interface RampPaymentMethodOption {
  /** Provider and method, such as "coinbase:guest_checkout_apple_pay". */
  id: string;
  name: string;
  /** Says which provider serves it. */
  providerLabel?: string;
  providerId?: RampProviderId;
  iconURI?: string;
  /** "apple_pay", "google_pay", "bank_transfer" and the like; any other means a card. */
  iconKind?: string;
  backgroundColor?: string;
}

export interface PaymentMethodPayload {
  title?: string;
  subtitle?: string;
  /** Stands in for a missing subtitle. */
  headerText?: string;
  methods?: readonly RampPaymentMethodOption[];
  selectedMethodId?: string;
  emptyStateMessage?: string;
  /** Given when the list could not be loaded, as the message says then. */
  onRetry?: () => void;
  onSelectMethod?: (option: RampPaymentMethodOption) => void;
  /** Runs when the sheet is closed by its button. */
  onClose?: () => void;
  /** Draws something else in place of the list. */
  renderContent?: (content: PaymentMethodContent) => ReactNode;
  fillAvailableSpace?: boolean;
}

interface PaymentMethodContent {
  methods: readonly RampPaymentMethodOption[];
  selectedMethodId?: string;
  onSelect: (option: RampPaymentMethodOption) => void;
  closeSheet: () => void;
}

export interface RampStateOption {
  /** "NY". */
  code: string;
  name: string;
}

export interface RampStateSelectorPayload {
  /** Default: the states and territories of the United States. */
  states?: readonly RampStateOption[];
  selectedStateCode?: string;
  title?: string;
  subtitle?: string;
  /** The selector stays open until this has settled, and closes only if it succeeded. */
  onSelectState?: (option: RampStateOption) => unknown;
  /** Runs when the selector is closed by its button. */
  onClose?: () => void;
}

declare module '@/frame/sheets/sheetPayloads' {
  interface SheetPayloads {
    [SHEET_IDS.CURRENCY_PICKER]: CurrencyPickerPayload;
    [SHEET_IDS.PAYMENT_METHOD]: PaymentMethodPayload;
    [SHEET_IDS.RAMP_STATE_SELECTOR]: RampStateSelectorPayload;
  }
}
