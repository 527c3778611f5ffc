/** The app's sheets. The id is also the name of the native sheet. */
export const SHEET_IDS = {
  AUTH_PROMPT: 'auth-prompt-sheet',
  TOPUP_SHEET: 'topup-sheet',
  CONVERT_TO_CASH: 'convert-to-cash-sheet',
  CONVERT_USDCE: 'convert-usdce-sheet',
  TRANSFER_RECEIPT: 'transfer-receipt-sheet',
  EXCHANGE_MOVE: 'exchange-move-sheet',
  USERNAME_SHEET: 'username-sheet',
  UNIFIED_BUY_FLOW: 'unified-buy-flow-sheet',
  PAYMENT_METHOD: 'payment-method-sheet',
  RAMP_AUTH_OTP: 'ramp-auth-otp-sheet',
  PAYMENT_RECEIPT: 'payment-receipt-sheet',
  RAMP_STATE_SELECTOR: 'ramp-state-selector-sheet',
  RAMP_WEBVIEW: 'ramp-webview-sheet',
  MOONPAY_HEADLESS_BUY: 'moonpay-headless-buy-sheet',
  COINBASE_HEADLESS_BUY: 'coinbase-headless-buy-sheet',
  SHARE_CARD: 'share-card-sheet',
  CHANGE_AVATAR: 'change-avatar-sheet',
  WALLETS_OVERVIEW: 'wallets-overview-sheet',
  GAMIFICATION_TASKS: 'gamification-tasks-sheet',
  RECEIVE_CRYPTO: 'receive-crypto-sheet',
  CURRENCY_PICKER: 'currency-picker-sheet',
  NETWORK_STATUS: 'network-status-sheet',
  REFUND_SOL: 'refund-sol-sheet',
  COMBO_SELL: 'combo-sell-sheet',
  OWNED_TOKEN_SELECTOR: 'owned-token-selector-sheet',
  PREDICTION_HISTORY_DETAILS: 'prediction-history-details-sheet',
  PREDICTION_POSITION_DETAILS: 'prediction-position-details-sheet',
  PREDICTION_WIN: 'prediction-win-sheet',
  PORTFOLIO_ACCOUNT_FILTER: 'portfolio-account-filter-sheet',
  SIGN_OUT: 'sign-out-sheet',
  DELETE_ACCOUNT: 'delete-account-sheet',
  SMART_NUMERIC_KEYBOARD: 'smart-numeric-keyboard-sheet',
  SIGNALS_FILTER: 'signals-filter-sheet',
  INFO_DETAIL: 'info-detail-sheet',
  PREDICTION_MARKET_ACTIVITY: 'prediction-market-activity-sheet',
  PREDICTION_MARKET_RULES: 'prediction-market-rules-sheet',
  SPORTS_MARKET_DEPTH: 'sports-market-depth-sheet',
  TOKEN_SELECTOR: 'token-selector-sheet',
  TRADING_SETUP: 'trading-setup-sheet',
  VENUE_APPROVAL: 'venue-approval-sheet',
  TRADING_ACCOUNT_PICKER: 'prediction-trading-account-picker',
  ACCOUNT_TRANSFER: 'prediction-account-transfer',
  CHAT: 'chat-sheet',
  POST_NOTE: 'post-note-sheet',
} as const;

export type SheetId = (typeof SHEET_IDS)[keyof typeof SHEET_IDS];

/** These come up with the screen that draws them, or not at all so far. */
type ScreenSheet = 'CHAT' | 'DELETE_ACCOUNT' | 'REFUND_SOL' | 'SIGNALS_FILTER' | 'SIGN_OUT';

/** A sheet that `presentSheet` opens over any screen. Each has its content in the registry. */
export type SharedSheetId = Exclude<SheetId, (typeof SHEET_IDS)[ScreenSheet]>;
