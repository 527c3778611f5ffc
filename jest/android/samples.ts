/** What everyScreen.test.ts and everySheet.test.ts open routes and sheets with. Those that take nothing need no line. */
import { storeCard } from '@sandbox/services/providerPages/moonpay/kitSessions.ts';
import { givePosition } from '@sandbox/testing/givePosition.ts';
import type { FundedPerson } from '@sandbox/testing/readyPerson.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { needMarket } from '@sandbox/world/markets/marketViews.ts';
import { roundAt } from '@sandbox/world/markets/roundRecords.ts';
import { allGames } from '@sandbox/world/markets/scoreboard.ts';
import { toUnifiedEvent } from '@sandbox/world/markets/unified.ts';
import { venueMatches } from '@sandbox/world/markets/venueMatches.ts';
import { findEvent, settleMarket } from '@sandbox/world/markets/world.ts';
import { allClans } from '@sandbox/world/social/clans.ts';
import { crowdMembers } from '@sandbox/world/social/members.ts';
import { postsOf } from '@sandbox/world/social/posts.ts';
import { PREDICTION_CASH } from '@sandbox/world/tokens/catalogue.ts';
import { giveCombo } from '@sandbox/world/venue/heldCombos.ts';
import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { useBookmarksStore } from '@/core/markets/bookmarks/bookmarksStore';
import { buildEventBookmark } from '@/core/markets/bookmarks/eventBookmarks';
import { createManagedPredictionPositionAccountScope } from '@/core/positions/accountScope';
import { useTokenSelectorModalStore } from '@/features/assets/selector/tokenSelectorStore';
import { buildEventAskParams } from '@/features/assistant/entry/eventAsk';
import { usdcIntent } from '@/features/deposit/data/deposit.fixture';
import { presentPredictionRampFundingModalPayload } from '@/features/deposit/entry/predictionRampFundingModalStore';
import { presentHistoryData } from '@/features/positions/history/presentHistory';
import { socialPost } from '@/features/posts/postSample.fixture';
import { createPredictionPositionShareCard } from '@/features/share/cards/positionCard';
import { presentHip4BuyInputActionPayload } from '@/features/trade/hip4Buy';
import { hip4Purchase } from '@/features/trade/hip4Buy.fixture';
import { presentInputActionModal } from '@/features/trade/inputActionModals';
import { presentPredictionBuyInputActionPayload } from '@/features/trade/predictionBuy';
import { presentPredictionSellInputActionPayload } from '@/features/trade/predictionSell';
import { assetOf } from '@/features/transfers/convert/convertibleAssets.fixture';
import { createSocialThesisComposerSession } from '@/frame/routes/thesisSessions';
import { SHEET_IDS, type SheetId } from '@/frame/sheets/sheetIds';
import type { SheetPayload } from '@/frame/sheets/sheetPayloads';
import { sandbox } from './outside';

/** It runs just before the opening, and may arrange the world: `sandbox` is in ./outside. */
type Sample<Value> = (person: FundedPerson) => Value | Promise<Value>;

const ignore = () => undefined;

const USDC: PortfolioToken = {
  address: '0x833589fcd6edb6e08f4c7c32d4f71b54bda02913',
  chainID: 'base',
  name: 'USD Coin',
  symbol: 'USDC',
  decimals: 6,
  balance: '25000000',
  uiAmount: 25,
  priceUsd: 1,
  valueUsd: 25,
  holders: 0,
  categories: [],
};

/** A route's parameters, those of its query included, by the name of its file in src/app. */
export const ROUTE_SAMPLES: Record<string, Sample<Record<string, string | string[]>>> = {
  'ask/exact': () => ({ scope: 'markets', query: 'election' }),
  'ask/index': () =>
    buildEventAskParams({
      id: 'who-will-be-the-next-mayor-of-port-halden',
      platform: 'polymarket',
      slug: 'who-will-be-the-next-mayor-of-port-halden',
      title: 'Who will be the next mayor of Port Halden?',
    }),
  'chat/[roomId]': () => ({ roomId: 'market:polymarket:who-will-be-the-next-mayor-of-port-halden' }),
  'developer/[page]': () => ({ page: 'round', scenario: 'won' }),
  'funding/deposit': () => ({ destination: 'polymarket', method: 'transfer' }),
  'funding/predict-cash/[modalId]': () => ({
    modalId: presentPredictionRampFundingModalPayload({
      fundingIntent: { ...usdcIntent, purpose: 'fiat_checkout' },
    }),
  }),
  'guilds/[...page]': () => ({ page: allClans(sandbox)[0]?.id ?? '' }),
  'hip4/[eventId]': () => ({ eventId: 'question-21', outcomeId: '203' }),
  'invite/[code]': () => ({ code: 'Welcome' }),
  'news/[slug]': () => ({ slug: 'port-halden-picks-a-mayor' }),
  'prediction/category/[slug]': () => ({ slug: 'politics', subtopic: 'elections' }),
  'prediction/cross-venue/[clusterId]': () => ({ clusterId: venueMatches(sandbox)[0]?.id ?? '' }),
  'prediction/[slug]': () => ({ slug: 'who-will-be-the-next-mayor-of-port-halden' }),
  'prediction/first-prediction': () => ({ preview: 'true' }),
  'prediction/trader/[address]': () => ({ address: crowdMembers()[0]?.walletAddress ?? '' }),
  'prediction/social/[...page]': () => ({ page: ['post', postsOf(sandbox)[0]?.id ?? ''] }),
  'prediction/search': () => ({ scope: 'all', query: 'election' }),
  'preview/[page]': () => ({ page: 'order-entry' }),
  'profile-setup': () => ({ showX: 'true' }),
  'prediction/watchlist': () => {
    const { addBookmark } = useBookmarksStore.getState();
    const event = findEvent(sandbox, 'who-will-be-the-next-mayor-of-port-halden');
    if (event)
      addBookmark(buildEventBookmark(toUnifiedEvent(sandbox, event, { origin: '', includeCombos: false })));
    addBookmark({ id: 'market:0', type: 'market', slug: 'gone', title: 'Saved without its event' });
    return {};
  },
  'ref/[code]': () => ({ code: 'Welcome' }),
  'sports/game/[gameId]': () => ({
    gameId: allGames(sandbox).find(({ league }) => !league.isSmall)?.plan.gameId ?? '',
  }),
  'sports/league/[leagueId]': () => ({ leagueId: 'nba' }),
  'settings/[...page]': () => ({ page: 'notifications' }),
  'social/[...page]': ({ id }) => {
    const { conditionId } = givePosition(sandbox, id).market;
    return { page: ['thesis', createSocialThesisComposerSession({ kind: 'market', conditionId })] };
  },
  'support/[...page]': ({ id }) => ({ page: ['inbox', id] }),
  'up-or-down/[slug]': () => ({ slug: roundAt(sandbox, 'BTC', 'daily')?.slug ?? '' }),
  'transfer-action': () => ({ flow: 'predict-funding' }),
  'input-action/[modalId]': () => ({
    modalId: presentInputActionModal({ title: 'Sell', amount: { value: '5' }, onClose: ignore }),
  }),
  'input-action/prediction-sell/[modalId]': ({ id }) => {
    const { market, tokenId, shares, price } = givePosition(sandbox, id);
    return {
      modalId: presentPredictionSellInputActionPayload({
        eventTitle: market.question,
        conditionId: market.conditionId,
        tokenId,
        outcomeLabel: 'Yes',
        curPrice: price,
        avgPrice: price,
        sharesOwned: shares,
        predictionAccountId: 'mpc',
      }),
    };
  },
  'input-action/hip4-buy/[modalId]': () => ({
    modalId: presentHip4BuyInputActionPayload(hip4Purchase),
  }),
  'input-action/prediction-buy/[modalId]': () => {
    const [market] = findEvent(sandbox, 'will-turnout-in-the-norlund-election-exceed-70')?.markets ?? [];
    if (!market) throw new Error('The standing event is gone');
    const [, tokenId] = market.tokenIds;
    return {
      modalId: presentPredictionBuyInputActionPayload({
        eventTitle: market.question,
        conditionId: market.conditionId,
        outcome: { label: 'No', probability: 0.38, price: 2.63, tokenId },
        side: 'YES',
        tokenId,
        initialAmount: '10',
        initialLimitPrice: 0.3,
      }),
    };
  },
};

/** Routes that send a signed-in person on, and the route where that ends. */
export const REDIRECTS: Record<string, string> = {
  index: '(tabs)/prediction/index',
  '(wallet)/index': '(tabs)/prediction/index',
  '(wallet)/email-login': '(tabs)/prediction/index',
  '(tabs)/markets/index': '(tabs)/prediction/index',
  '(tabs)/feed/discover': '(tabs)/feed/index',
  'design-system': '(tabs)/prediction/index',
  'preview/[page]': '(tabs)/prediction/index',
  'portfolio/index': '(tabs)/home',
  predictions: '(tabs)/prediction/index',
  'invite/[code]': '(tabs)/home',
  'ref/[code]': '(tabs)/home',
  join: '(tabs)/home',
  'you/index': 'account',
};

/** Routes among those that a guard keeps from being drawn at all. */
export const GUARDED_ROUTES = ['(wallet)/email-login'];

/** A payload for every sheet that declares one. */
export const SHEET_SAMPLES: { [Id in SheetId]?: Sample<SheetPayload<Id>> } = {
  [SHEET_IDS.AUTH_PROMPT]: () => ({ actionContext: 'Trade predictions' }),
  [SHEET_IDS.NETWORK_STATUS]: () => ({ onRetry: ignore }),
  [SHEET_IDS.USERNAME_SHEET]: () => ({ required: true }),
  [SHEET_IDS.POST_NOTE]: () => ({ post: socialPost(), title: 'Add context' }),
  [SHEET_IDS.SMART_NUMERIC_KEYBOARD]: () => ({ title: 'Limit price', value: '12.5', symbol: '¢' }),
  [SHEET_IDS.TRADING_SETUP]: () => ({ platforms: ['polymarket'] }),
  [SHEET_IDS.VENUE_APPROVAL]: ({ venue }) => ({
    question: { approvals: [{ holder: PREDICTION_CASH, taker: venue }] },
    onAnswer: ignore,
  }),
  [SHEET_IDS.TRADING_ACCOUNT_PICKER]: () => ({ onAddFunds: ignore }),
  [SHEET_IDS.TRANSFER_RECEIPT]: ({ venue, evm }) => ({
    transfer: {
      user: venue,
      originChainId: 137,
      originCurrency: tokenBySymbol('polygon', 'USDC.e').asset,
      destinationChainId: 8453,
      destinationCurrency: tokenBySymbol('base', 'USDC').asset,
      amount: '25000000',
      recipient: evm,
      requestId: 'relay-1',
      txHashes: [],
      startedAt: sandbox.now(),
      label: { amount: '25', fromToken: 'Cash', toToken: 'USDC on Base' },
      end: 'refunded',
    },
  }),
  [SHEET_IDS.EXCHANGE_MOVE]: ({ evm }) => ({
    untold: { move: { address: evm, amount: '25' }, startedAt: sandbox.now() },
  }),
  [SHEET_IDS.CONVERT_USDCE]: () => ({ amountRaw: 12_500_000n }),
  [SHEET_IDS.CONVERT_TO_CASH]: () => ({ asset: assetOf('base', 'USDC', 120_000_000n) }),
  [SHEET_IDS.RECEIVE_CRYPTO]: () => ({ chain: 'base', showChainSelection: true }),
  [SHEET_IDS.UNIFIED_BUY_FLOW]: () => ({ initialTokenSymbol: 'SOL', initialChain: 'solana' }),
  [SHEET_IDS.RAMP_STATE_SELECTOR]: () => ({ selectedStateCode: 'NY', subtitle: 'Where you live' }),
  [SHEET_IDS.PAYMENT_METHOD]: () => ({
    subtitle: 'Paying for SOL',
    methods: [
      { id: 'coinbase:apple_pay', name: 'Apple Pay', providerId: 'coinbase', providerLabel: 'By Coinbase' },
      { id: 'transak:ach', name: 'ach', iconKind: 'bank_transfer', providerId: 'transak' },
    ],
  }),
  [SHEET_IDS.CURRENCY_PICKER]: () => ({
    supportedFiatCurrencies: [{ code: 'USD', symbol: '$', name: 'US Dollar', flag: '🇺🇸' }],
    onSelectCurrency: ignore,
  }),
  [SHEET_IDS.MOONPAY_HEADLESS_BUY]: ({ id }) => {
    storeCard(sandbox, id, '4242424242424242');
    return {
      paymentMethod: { id: 'credit_debit_card', provider: 'moonpay', type: 'card' },
      ...{ fiatCurrency: 'USD', fiatAmount: 50, cryptoCurrency: 'usdc_sol', network: 'solana' },
      walletAddress: 'Ada1111111111111111111111111111111111111111',
      partnerOrderId: 'nuvra-1',
    };
  },
  [SHEET_IDS.RAMP_WEBVIEW]: () => ({
    widgetUrl: 'http://transak.localhost:8787/checkout/1',
    providerName: 'Transak',
    onClose: ignore,
  }),
  [SHEET_IDS.PAYMENT_RECEIPT]: () => ({
    payment: {
      details: {
        provider: 'moonpay',
        token: 'USDC',
        amount: '48.75',
        fiatAmount: 50,
        fiatCurrency: 'USD',
        partnerOrderId: 'fund-polymarket-1',
      },
      followedAs: 'order-1',
      end: { status: 'refunded' },
      openedAt: sandbox.now(),
    },
  }),
  [SHEET_IDS.RAMP_AUTH_OTP]: () => ({
    providerName: 'Transak',
    stateToken: 'state',
    onVerify: async () => ignore(),
  }),
  [SHEET_IDS.COINBASE_HEADLESS_BUY]: () => {
    const amount = { paymentAmount: 50, paymentCurrency: 'USD', purchaseCurrency: 'USDC' };
    const place = { destinationAddress: '0x1', destinationNetwork: 'base', countryCode: 'US' };
    const paymentMethod = 'guest_checkout_google_pay';
    const terms = { platform: 'android', acceptedTerms: false } as const;
    return {
      orderRequest: { ...amount, ...place, ...terms, paymentMethod },
      transactionDetails: {
        ...{ provider: 'coinbase', token: 'USDC', amount: '48.75', fiatAmount: 50 },
        ...{ fiatCurrency: 'USD', partnerOrderId: 'buy-1' },
      },
    };
  },
  [SHEET_IDS.ACCOUNT_TRANSFER]: () => ({ source: null, balance: '75' }),
  [SHEET_IDS.PREDICTION_MARKET_ACTIVITY]: () => {
    const { question, conditionId, tokenIds } = needMarket(
      sandbox,
      'will-turnout-in-the-norlund-election-exceed-70',
    );
    const [yesTokenId, noTokenId] = tokenIds;
    const market = { marketTitle: question, platform: 'polymarket', conditionId, yesTokenId, noTokenId };
    const traderTalkCandidate = { kind: 'market', providerId: conditionId };
    const talk = { thesis: { conditionId }, traderTalkCandidate };
    return { ...market, ...talk, openedAt: Date.now(), onSelectBookLevel: ignore };
  },
  [SHEET_IDS.PREDICTION_MARKET_RULES]: () => {
    const { conditionId, event } = needMarket(sandbox, 'will-turnout-in-the-norlund-election-exceed-70');
    return {
      conditionId,
      eventSlug: event.slug,
      venueLabel: 'Polymarket',
      tags: ['Politics'],
      onAskNuvra: ignore,
    };
  },
  [SHEET_IDS.SPORTS_MARKET_DEPTH]: () => {
    const { question, conditionId, tokenIds } = needMarket(
      sandbox,
      'will-turnout-in-the-norlund-election-exceed-70',
    );
    return { tokenId: tokenIds[0], conditionId, marketLabel: question, onPriceSelect: ignore };
  },
  [SHEET_IDS.INFO_DETAIL]: () => ({
    title: 'How totals work',
    summary: 'Total is the combined score for both teams.',
    description: 'The line is the score threshold.',
    bullets: ['Over 2.5 wins when the combined final score is 3 or more.'],
    note: 'Half-point lines avoid pushes.',
  }),
  [SHEET_IDS.PREDICTION_WIN]: ({ id }) => {
    const { market, tokenId, shares: size } = givePosition(sandbox, id);
    settleMarket(sandbox, market, 0);
    const { question, conditionId } = market;
    const figures = { size, stake: 4, potentialPayout: size, pnl: size - 4, pnlPercent: 150 };
    const place = { id: tokenId, marketId: conditionId, tokenId, conditionId, outcomeIndex: 0 };
    const state = { platform: 'polymarket', status: 'resolved', redeemable: true } as const;
    return { positions: [{ ...place, ...state, ...figures, question, outcomeLabel: 'Yes' }] };
  },
  [SHEET_IDS.SHARE_CARD]: ({ id }) => {
    const { market, tokenId, shares, price: avgPrice } = givePosition(sandbox, id);
    const figures = { shares, avgPrice, invested: 4, value: 5, pnl: 1, pnlPercent: 25, isResolved: false };
    const place = { slug: market.event.slug, tokenId };
    return {
      card: createPredictionPositionShareCard({
        question: market.question,
        outcome: 'Yes',
        ...figures,
        ...place,
      }),
    };
  },
  [SHEET_IDS.COMBO_SELL]: ({ id }) => {
    const { positionId, legs } = giveCombo(sandbox, id, { picks: 2, shares: 20 });
    const legPositionIds = legs.map((leg) => leg.positionId);
    const figures = { sharesBalance: '20', shares: 20, estimatedValue: 8, entryCost: 6, potentialPayout: 20 };
    return {
      question: 'Lions + Rain',
      comboPositionId: positionId,
      legPositionIds,
      comboSide: 'YES',
      ...figures,
    };
  },
  [SHEET_IDS.PORTFOLIO_ACCOUNT_FILTER]: () => ({ cashBySelection: { all: 75, mpc: 75 } }),
  [SHEET_IDS.PREDICTION_HISTORY_DETAILS]: () => {
    const data = { title: 'Will it rain?', outcome: 'Yes', side: 'SELL', size: 12, price: 0.64 } as const;
    const source = { _historyType: 'trade', _platform: 'polymarket', _polymarketType: 'markets' } as const;
    const [item] = presentHistoryData([{ ...source, data, timestamp: Date.now() }]);
    if (!item) throw new Error('A trade is a line of the history');
    return { type: 'entry', item, accountLabel: 'Polymarket account 1', onViewMarket: ignore };
  },
  [SHEET_IDS.PREDICTION_POSITION_DETAILS]: ({ id, venue }) => {
    const { market, tokenId, shares: size, price: avgPrice } = givePosition(sandbox, id);
    const { question, conditionId, event } = market;
    const figures = { size, avgPrice, curPrice: 0.5, stake: 4, potentialPayout: 5, pnl: 1, pnlPercent: 25 };
    const place = { id: `mpc:${tokenId}`, marketId: event.slug, tokenId, conditionId, outcomeIndex: 0 };
    const predictionAccount = createManagedPredictionPositionAccountScope(venue);
    const state = { platform: 'polymarket', status: 'open', predictionAccount } as const;
    return {
      position: { ...place, ...state, ...figures, question, outcomeLabel: 'Yes' },
      accountId: id,
      onViewMarket: ignore,
      onViewActivity: ignore,
    };
  },
  [SHEET_IDS.TOKEN_SELECTOR]: () => {
    const request = { id: 'sample', title: 'Pay with', currentToken: null, disabledToken: null };
    useTokenSelectorModalStore.getState().setRequest({ ...request, onSelectToken: ignore });
    return { title: request.title };
  },
  [SHEET_IDS.OWNED_TOKEN_SELECTOR]: () => ({
    title: 'Send',
    tokens: [USDC],
    selectedTokenAddress: USDC.address,
    selectedTokenChainId: USDC.chainID,
    emptyMessage: 'Nothing to send',
    onSelectToken: ignore,
  }),
};
