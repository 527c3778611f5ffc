import { analyzeBook } from '@/features/trade/order/bookAnalysis';
import type { PredictionSellSheet } from '@/features/trade/sell/usePredictionSellSheet';
import { noRewardPreview, noUserRewards } from './rewards.fixture';

const stay = () => undefined;
const finish = async () => undefined;

/** A sale of 20 shares at 50¢, as the review draws it, without a position or an account behind it. */
export const createSellReviewFixture = (
  overrides: Partial<PredictionSellSheet> = {},
): PredictionSellSheet => ({
  activeInput: 'shares',
  setActiveInput: stay,
  maxShares: 20,
  sharesInput: '20',
  sharesToSell: 20,
  sharesPresets: [],
  sellMode: 'market',
  setSellMode: stay,
  limit: {
    text: '0.50',
    isSuggested: false,
    price: 0.5,
    presets: [],
    suggest: stay,
    set: stay,
    press: stay,
    backspace: stay,
  },
  handleKeyPress: stay,
  handleBackspace: stay,

  plan: {
    price: 0.48,
    matchedShares: 20,
    effectiveSellPrice: 0.5,
    estimatedProceeds: 10,
    estimatedPnL: 2,
  },
  orderBookAnalysis: {
    ...analyzeBook([{ price: 0.5, size: 1000 }], [{ price: 0.51, size: 1000 }]),
    hasOrderBook: true,
    top: {},
    isLoading: false,
    tickSize: 0.01,
    minOrderSize: 5,
    feeRateBps: 0,
    freshness: { isStale: false, isCriticallyStale: false, ageMs: 0 },
  },
  needsRiskAcknowledgment: false,
  acknowledgeRisk: stay,
  isSellReady: true,
  isPlacingOrder: false,
  handleSwipeConfirm: finish,
  hasConfirmed: false,
  close: stay,

  rewardPreview: noRewardPreview,
  userRewardStatus: noUserRewards,
  tradingAccountLabel: 'Preview account',
  hasSeveralAccounts: true,
  ...overrides,
});
