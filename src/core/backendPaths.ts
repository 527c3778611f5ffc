/**
 * Backend paths that app and sandbox agree on in one place, because no published contract fixes them.
 * No imports here: the sandbox reads this file as it is. Values from data enter as whole path segments.
 */
export function segment(value: string | number): string {
  const encoded = encodeURIComponent(String(value));
  // "." and ".." would climb to another path however they are encoded; encoded twice they are an unknown id.
  return encoded === '.' || encoded === '..' ? encoded.replaceAll('.', '%252E') : encoded;
}

/** Reads of prediction markets and the steps of the person's wallet on the venue. */
export const predictionMarketPaths = {
  markets: '/v1/prediction-markets',
  activity: '/v1/prediction-markets/activity',
  closedPositions: '/v1/prediction-markets/closed-positions',
  trades: '/v1/prediction-markets/trades',
  eventTrades: (eventId: string) => `/v1/prediction-markets/events/${segment(eventId)}/trades`,
  marketTrades: (conditionId: string) => `/v1/prediction-markets/${segment(conditionId)}/trades`,
  orderBook: (tokenId: string) => `/v1/prediction-markets/books/${segment(tokenId)}`,
  proxyBalance: '/v1/prediction-markets/proxy/balance',
  proxyDeploymentData: '/v1/prediction-markets/proxy/deployment/prepare',
  proxyDeployment: '/v1/prediction-markets/proxy/deployment/submit',
  approvalData: '/v1/prediction-markets/proxy/approvals/prepare',
  approval: '/v1/prediction-markets/proxy/approvals/submit',
  safeTransactionData: '/v1/prediction-markets/proxy/transactions/prepare',
  safeTransaction: '/v1/prediction-markets/proxy/transactions/submit',
} as const;

/** Reads of the event catalogue, below "/api/v1". */
export const discoveryPaths = {
  event: (id: string) => `/events/${segment(id)}`,
  search: '/predictions/search',
  explore: '/predictions/explore',
  tagDiscovery: '/predictions/tags/discover',
  comboMarkets: '/predictions/combos/markets',
  orderBook: (market: string) => `/markets/${segment(market)}/orderbook`,
  holders: (market: string) => `/markets/${segment(market)}/holders`,
  trades: (conditionId: string) => `/markets/${segment(conditionId)}/trades`,
  resolutions: '/predictions/resolutions',
  hip4Events: '/hip4/events',
  hip4Outcome: (outcomeId: string | number) => `/hip4/outcomes/${segment(outcomeId)}`,
} as const;

/** Calls of the predictions client, below "/api/v1". Literal paths win over ids. */
export const predictionsPaths = {
  purchase: (id: string) => `/predictions/purchases/${segment(id)}`,
  cashOut: (id: string) => `/funding/cash-outs/${segment(id)}`,
  cashOutAuthorization: (id: string) => `/funding/cash-outs/${segment(id)}/authorization`,
  cash: '/predictions/cash',
  setupStatus: '/predictions/setup/status',
  orderPreview: '/predictions/orders/preview',
  orderScoring: (id: string) => `/predictions/orders/${segment(id)}/scoring`,
  balance: '/predictions/balance',
  priceHistory: '/predictions/prices/history',
  batchPriceHistory: '/predictions/prices/history/batch',
  midpoint: '/predictions/prices/midpoint',
  preferences: '/predictions/preferences',
  forYou: '/predictions/for-you',
  engagement: '/predictions/for-you/engagement',
  rewards: '/predictions/polymarket/rewards',
  comboExecutions: '/predictions/combos/executions',
  comboExecution: (id: string) => `/predictions/combos/executions/${segment(id)}`,
  comboLegs: '/predictions/combos/legs/validate',
  comboActivity: '/predictions/combos/activity',
} as const;

/** Calls of the social client, below "/api/v1". */
export const socialPaths = {
  me: '/social/me',
  settings: '/social/me/settings',
  digestPreferences: '/social/digest/preferences',
  digestValueSignals: '/social/digest/value-signals',
  digestWatches: '/social/digest/watches',
  digestDelivery: (id: string) => `/social/digest/deliveries/${segment(id)}`,
  digestOpened: (id: string) => `/social/digest/deliveries/${segment(id)}/opened`,

  // Read by guests as well; a token tells what the viewer has done and may see.
  feed: '/social/public/feed',
  post: (id: string) => `/social/public/posts/${segment(id)}`,
  profile: (id: string) => `/social/public/profiles/${segment(id)}`,
  suggestedProfiles: '/social/public/suggested-profiles',
  profileSearch: '/social/public/search/profiles',
  traderSearch: '/social/public/search/traders',
  traderLeaderboard: '/social/public/leaderboards/traders',
  analystLeaderboard: '/social/public/leaderboards/analysts',
  polymarketRecord: (wallet: string) => `/social/public/polymarket-records/${segment(wallet)}`,
  catalysts: '/social/public/catalysts',

  /** PATCH with `visibility`. */
  postVisibility: (id: string) => `/social/posts/${segment(id)}/visibility`,
  /** PATCH with `commentary`. */
  postCommentary: (id: string) => `/social/posts/${segment(id)}/commentary`,
  /** PUT with `reaction` and `op`, "add" or "remove". */
  postReaction: (id: string) => `/social/posts/${segment(id)}/reaction`,
  /** POST counts one share. */
  postShares: (id: string) => `/social/posts/${segment(id)}/shares`,
  theses: '/social/theses',
  executionThesis: '/social/theses/execution-context',
  marketThesis: '/social/theses/market-context',

  following: '/social/following',
  /** PUT follows, DELETE unfollows. */
  followedProfile: (id: string) => `/social/following/${segment(id)}`,
  walletFollows: '/social/wallet-follows',
  /** PUT follows, DELETE unfollows, PATCH changes the alerts. */
  followedWallet: (wallet: string) => `/social/wallet-follows/${segment(wallet)}`,
  followedWalletLeaderboard: '/social/followed-wallets/leaderboard',
  followedWalletActivity: '/social/followed-wallets/activity',

  xpProgress: '/social/xp/progress',
  counterSignals: '/social/counter-signals',
} as const;

/** Calls of the clans' client, below "/api/v1". What is public needs no token. */
export const guildPaths = {
  directory: '/social/public/guilds',
  badges: '/social/public/guild-badges',
  publicGuild: (id: string) => `/social/public/guilds/${segment(id)}`,
  feed: (id: string) => `/social/public/guilds/${segment(id)}/feed`,
  guilds: '/social/guilds',
  me: '/social/guilds/me',
  guild: (id: string) => `/social/guilds/${segment(id)}`,
  invites: (id: string) => `/social/guilds/${segment(id)}/invites`,
  leave: (id: string) => `/social/guilds/${segment(id)}/leave`,
  transfer: (id: string) => `/social/guilds/${segment(id)}/transfer-owner`,
  archive: (id: string) => `/social/guilds/${segment(id)}/archive`,
  member: (id: string, userId: string) => `/social/guilds/${segment(id)}/members/${segment(userId)}`,
  invite: (id: string) => `/social/guild-invites/${segment(id)}`,
  response: (id: string) => `/social/guild-invites/${segment(id)}/respond`,
} as const;

/**
 * The venue's messages on a socket of their own, below the server's root. An access token as `token` in its
 * query says whose orders and trades may be told; everything else is public.
 */
export const predictionsSocketPath = '/api/v1/predictions/ws';
