import { NetworkStatusSheet } from '@/features/settings/NetworkStatusSheet';
import { SHEET_IDS, type SheetId } from '@/frame/sheets/sheetIds';
import { late } from '@/ui/late';
import type { GlobalSheetEntry, SheetTable } from './sheetTable';

/** What fills each of the app's shared sheets. An id without an entry doesn't compile, so none can be opened empty. */
const SHEETS: SheetTable = {
  [SHEET_IDS.AUTH_PROMPT]: {
    content: late(() => import('./AuthPromptSheet'), 'AuthPromptSheet'),
    title: (t) => t('authPrompt.title', 'Sign in to continue'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.NETWORK_STATUS]: {
    // Loaded with the app: when it is needed, nothing can be fetched.
    content: late(async () => ({ NetworkStatusSheet }), 'NetworkStatusSheet'),
    title: (t) => t('sheets.networkStatus.title', 'You’re offline'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.SMART_NUMERIC_KEYBOARD]: {
    content: late(() => import('./NumberSheet'), 'NumberSheet'),
    title: (t) => t('numberSheet.title', 'Enter a number'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.TRADING_SETUP]: {
    content: late(() => import('@/features/trade/setup/TradingSetupSheet'), 'TradingSetupSheet'),
    title: (t) => t('tradingSetup.title', 'Setting Up Trading'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.VENUE_APPROVAL]: {
    content: late(() => import('@/features/trade/setup/VenueApprovalSheet'), 'VenueApprovalSheet'),
    title: (t) => t('venueApproval.title', 'New approval needed'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.TRADING_ACCOUNT_PICKER]: {
    content: late(
      () => import('@/features/accounts/picker/PredictionTradingAccountPickerSheet'),
      'PredictionTradingAccountPickerSheet',
    ),
    title: (t) => t('accountPicker.title', 'Trading account'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.ACCOUNT_TRANSFER]: {
    content: late(
      () => import('@/features/accounts/transfer/LinkedPredictionTransferModal'),
      'LinkedPredictionTransferModal',
    ),
    title: (t) => t('accountTransfer.title', 'Move cash'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.PREDICTION_MARKET_ACTIVITY]: {
    content: late(
      () => import('@/features/market/activity/sheet/PredictionMarketActivitySheet'),
      'PredictionMarketActivitySheet',
    ),
    title: (t) => t('sheets.marketActivity.title', 'Activity'),
    sheetProps: { detents: [0.9] },
  },
  [SHEET_IDS.PREDICTION_MARKET_RULES]: {
    content: late(
      () => import('@/features/market/rules/PredictionMarketRulesSheet'),
      'PredictionMarketRulesSheet',
    ),
    title: (t) => t('sheets.marketRules.title', 'Rules'),
    sheetProps: { detents: [0.9] },
  },
  [SHEET_IDS.INFO_DETAIL]: {
    content: late(() => import('@/features/settings/infoDetail/InfoDetailSheet'), 'InfoDetailSheet'),
    title: (t) => t('infoDetail.emptyTitle', 'More Info'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.SPORTS_MARKET_DEPTH]: {
    content: late(() => import('@/features/sports/depth/SportsMarketDepthSheet'), 'SportsMarketDepthSheet'),
    title: (t) => t('sports.depth.title', 'Market depth'),
    sheetProps: { detents: [0.7] },
  },
  [SHEET_IDS.PREDICTION_WIN]: {
    content: late(() => import('@/features/positions/win/PredictionWinSheet'), 'PredictionWinSheet'),
    title: (t) => t('sheets.predictionWin.title', 'Your winnings'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.SHARE_CARD]: {
    content: late(() => import('@/features/share/composer/ShareCardSheet'), 'ShareCardSheet'),
    title: (t) => t('share.card.title', 'Share'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.COMBO_SELL]: {
    content: late(() => import('@/features/combos/sell/ComboSellSheet'), 'ComboSellSheet'),
    title: (t) => t('combo.sell.title', 'Sell combo'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.PORTFOLIO_ACCOUNT_FILTER]: {
    content: late(
      () => import('@/features/positions/accountFilter/PortfolioAccountFilterSheet'),
      'PortfolioAccountFilterSheet',
    ),
    title: (t) => t('accountFilter.title', 'Show in portfolio'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.PREDICTION_HISTORY_DETAILS]: {
    content: late(
      () => import('@/features/positions/history/details/PredictionHistoryDetailsSheet'),
      'PredictionHistoryDetailsSheet',
    ),
    title: (t) => t('sheets.historyDetails.title', 'Activity'),
    sheetProps: { detents: [0.82] },
  },
  [SHEET_IDS.PREDICTION_POSITION_DETAILS]: {
    content: late(
      () => import('@/features/positions/details/PredictionPositionDetailsSheet'),
      'PredictionPositionDetailsSheet',
    ),
    title: (t) => t('positions.sheet.title', 'Position'),
    sheetProps: { detents: [0.92] },
    supportsNativeLayout: true,
  },
  [SHEET_IDS.TOKEN_SELECTOR]: {
    content: late(() => import('@/features/assets/selector/TokenSelectorSheet'), 'TokenSelectorSheet'),
    title: (t) => t('sheets.tokenSelector.title', 'Select a token'),
    sheetProps: { detents: [0.9] },
  },
  [SHEET_IDS.OWNED_TOKEN_SELECTOR]: {
    content: late(() => import('@/features/assets/owned/OwnedTokenSelectorSheet'), 'OwnedTokenSelectorSheet'),
    title: (t) => t('sheets.tokenSelector.title', 'Select a token'),
    sheetProps: { detents: [0.82] },
    supportsNativeLayout: true,
  },
  [SHEET_IDS.CONVERT_TO_CASH]: {
    content: late(() => import('@/features/transfers/convert/ConvertToCashSheet'), 'ConvertToCashSheet'),
    title: (t) => t('convert.title', 'Convert to Cash'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.CONVERT_USDCE]: {
    content: late(
      () => import('@/features/transfers/usdce/PolymarketUsdceConversionSheet'),
      'PolymarketUsdceConversionSheet',
    ),
    title: (t) => t('prediction.usdce.title', 'Convert USDC.e'),
    sheetProps: { detents: [0.9] },
  },
  [SHEET_IDS.TRANSFER_RECEIPT]: {
    content: late(() => import('@/features/transfers/relay/TransferReceiptSheet'), 'TransferReceiptSheet'),
    title: (t) => t('transfers.receipt', 'Transfer'),
    sheetProps: { detents: [1] },
  },
  [SHEET_IDS.EXCHANGE_MOVE]: {
    content: late(() => import('@/features/transfers/venueDeposit/ExchangeMoveSheet'), 'ExchangeMoveSheet'),
    title: (t) => t('transfers.receipt', 'Transfer'),
    sheetProps: { detents: [1] },
  },
  [SHEET_IDS.RECEIVE_CRYPTO]: {
    content: late(() => import('@/features/deposit/receive/ReceiveCryptoSheet'), 'ReceiveCryptoSheet'),
    title: (t) => t('receive.title', 'Receive'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.TOPUP_SHEET]: {
    content: late(() => import('@/features/ramp/screens/TopupSheet'), 'TopupSheet'),
    title: (t) => t('topup.title', 'Add funds'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.UNIFIED_BUY_FLOW]: {
    content: late(() => import('@/features/ramp/screens/UnifiedBuyFlowSheet'), 'UnifiedBuyFlowSheet'),
    title: (t) => t('ramp.amount.title', 'Buy crypto'),
    sheetProps: { detents: ['auto'], grabber: false },
    supportsNativeLayout: true,
  },
  [SHEET_IDS.PAYMENT_METHOD]: {
    content: late(() => import('@/features/ramp/screens/PaymentMethodSheet'), 'PaymentMethodSheet'),
    title: (t) => t('sheets.paymentMethod.title', 'Pay with'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.RAMP_STATE_SELECTOR]: {
    content: late(() => import('@/features/ramp/screens/RampStateSelectorSheet'), 'RampStateSelectorSheet'),
    title: (t) => t('ramp.state.title', 'Select state'),
    sheetProps: { detents: [0.72] },
  },
  [SHEET_IDS.CURRENCY_PICKER]: {
    content: late(() => import('@/features/ramp/screens/CurrencyPickerSheet'), 'CurrencyPickerSheet'),
    title: (t) => t('sheets.currencyPicker.title', 'Pay in'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.MOONPAY_HEADLESS_BUY]: {
    content: late(() => import('@/features/ramp/moonpay/MoonPayHeadlessBuySheet'), 'MoonPayHeadlessBuySheet'),
    title: (t) => t('ramp.moonpay.title', 'MoonPay Checkout'),
    sheetProps: { detents: [0.92], grabber: false },
    supportsNativeLayout: true,
  },
  [SHEET_IDS.RAMP_WEBVIEW]: {
    content: late(() => import('@/features/ramp/web/RampWebView'), 'RampWebViewSheet'),
    title: (t) => t('ramp.checkout.title', 'Checkout'),
    sheetProps: { detents: [0.9] },
  },
  [SHEET_IDS.COINBASE_HEADLESS_BUY]: {
    content: late(
      () => import('@/features/ramp/coinbase/CoinbaseHeadlessBuySheet'),
      'CoinbaseHeadlessBuySheet',
    ),
    title: (t) => t('ramp.coinbase.title', 'Pay with Coinbase'),
    sheetProps: { detents: ['auto'], dismissible: false },
    supportsNativeLayout: true,
  },
  [SHEET_IDS.PAYMENT_RECEIPT]: {
    content: late(() => import('@/features/ramp/payments/PaymentReceiptSheet'), 'PaymentReceiptSheet'),
    title: (t) => t('ramp.checkout.title', 'Checkout'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.RAMP_AUTH_OTP]: {
    content: late(() => import('@/features/ramp/auth/RampAuthOtpSheet'), 'RampAuthOtpSheet'),
    title: (t) => t('sheets.rampAuth.title', 'Verification code'),
    sheetProps: { detents: ['auto'], dismissible: false },
  },
  [SHEET_IDS.GAMIFICATION_TASKS]: {
    content: late(
      () => import('@/features/rewards/missions/GamificationTasksSheet'),
      'GamificationTasksSheet',
    ),
    title: (t) => t('sheets.tasks.title', 'Daily tasks'),
    sheetProps: { detents: [0.85] },
  },
  [SHEET_IDS.POST_NOTE]: {
    content: late(() => import('@/features/posts/card/NoteEditor'), 'NoteEditor'),
    title: (t) => t('social.post.addContext', 'Add context'),
    sheetProps: { detents: [1] },
  },
  [SHEET_IDS.USERNAME_SHEET]: {
    content: late(() => import('@/features/settings/username/UsernameSheet'), 'UsernameSheet'),
    title: (t) => t('sheets.username.title', 'Your name'),
    sheetProps: { detents: ['auto'] },
  },
  [SHEET_IDS.CHANGE_AVATAR]: {
    content: late(() => import('@/features/settings/avatar/ProfileAvatarSheet'), 'ProfileAvatarSheet'),
    title: (t) => t('sheets.avatar.title', 'Profile picture'),
    sheetProps: { detents: [0.7] },
  },
  [SHEET_IDS.WALLETS_OVERVIEW]: {
    content: late(() => import('@/features/settings/wallets/WalletsOverviewSheet'), 'WalletsOverviewSheet'),
    title: (t) => t('settings.wallets.title', 'Your wallets'),
    sheetProps: { detents: ['auto'] },
  },
};

export const GLOBAL_SHEET_REGISTRY = new Map(Object.entries(SHEETS)) as ReadonlyMap<
  SheetId,
  GlobalSheetEntry
>;

/** A user name that is still owed can't be put off. */
export function isSheetDismissBlocked(id: SheetId, payload: unknown): boolean {
  return (
    id === SHEET_IDS.USERNAME_SHEET &&
    typeof payload === 'object' &&
    payload !== null &&
    'required' in payload &&
    payload.required === true
  );
}
