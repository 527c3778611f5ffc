import type { Service } from './sandbox.ts';
import { account } from './services/account/account.ts';
import { analytics } from './services/analytics/analytics.ts';
import { appContent } from './services/app/appContent.ts';
import { appVersions } from './services/app/appVersions.ts';
import { dailyBriefService } from './services/app/dailyBriefs.ts';
import { artwork } from './services/art/art.ts';
import { chainArt } from './services/art/chainArt.ts';
import { assistant } from './services/assistant/assistant.ts';
import { accountRent } from './services/chains/accountRent.ts';
import { chainPlatform } from './services/chains/chainPlatform.ts';
import { relay } from './services/chains/relay.ts';
import { swaps } from './services/chains/swaps.ts';
import { chat } from './services/chat/chat.ts';
import { controls } from './services/controls/controls.ts';
import { copyTrading } from './services/copyTrading/copyTrading.ts';
import { cashOutService } from './services/funding/cashOuts.ts';
import { depositOptions } from './services/funding/deposits.ts';
import { hip4 } from './services/hip4/hip4.ts';
import { hyperliquid } from './services/hyperliquid/hyperliquid.ts';
import { identity } from './services/identity/identity.ts';
import { insights } from './services/insights/insights.ts';
import { linkedAccounts } from './services/linkedAccounts/linkedAccounts.ts';
import { liveSocket } from './services/live/liveSocket.ts';
import { evmNodes } from './services/nodes/rpc.ts';
import { solanaNode } from './services/nodes/solana.ts';
import { accountOperations } from './services/predictionAccounts/accountOperations.ts';
import { accountHistory } from './services/predictionMarkets/accountHistory.ts';
import { predictionMarkets } from './services/predictionMarkets/predictionMarkets.ts';
import { walletTransactions } from './services/predictionMarkets/walletTransactions.ts';
import { predictions } from './services/predictions/predictions.ts';
import { prices } from './services/prices/prices.ts';
import { moonPayKit } from './services/providerPages/moonpay/moonPayKit.ts';
import { providerPages } from './services/providerPages/providerPages.ts';
import { ramp } from './services/ramp/ramp.ts';
import { affiliate } from './services/rewards/affiliate.ts';
import { cashback } from './services/rewards/cashback.ts';
import { rewards } from './services/rewards/rewards.ts';
import { taskBot } from './services/rewards/taskBot.ts';
import { xp } from './services/rewards/xp.ts';
import { xpSeason } from './services/rewards/xpSeason.ts';
import { search } from './services/search/search.ts';
import { social } from './services/social/social.ts';
import { solanaSponsorship } from './services/sponsorship/solanaSponsorship.ts';
import { sponsorship } from './services/sponsorship/sponsorship.ts';
import { sports } from './services/sports/sports.ts';
import { favorites } from './services/tokens/favorites.ts';
import { tokens } from './services/tokens/tokens.ts';
import { transactions } from './services/transactions/transactions.ts';
import { upOrDown } from './services/upOrDown/upOrDown.ts';
import { mpcService } from './services/wallets/mpcService.ts';
import { sharedLinks } from './services/website/sharedLinks.ts';
import { movingMarkets } from './world/markets/world.ts';

/** Everything the sandbox plays, by folder: one line for each service. */
export const services: readonly Service[] = [
  movingMarkets,
  controls,
  account,
  analytics,
  appContent,
  appVersions,
  dailyBriefService,
  artwork,
  chainArt,
  chainPlatform,
  relay,
  swaps,
  accountRent,
  assistant,
  chat,
  copyTrading,
  cashOutService,
  depositOptions,
  hip4,
  hyperliquid,
  identity,
  insights,
  linkedAccounts,
  liveSocket,
  evmNodes,
  solanaNode,
  accountOperations,
  accountHistory,
  predictionMarkets,
  walletTransactions,
  predictions,
  prices,
  providerPages,
  moonPayKit,
  ramp,
  affiliate,
  cashback,
  rewards,
  xp,
  xpSeason,
  taskBot,
  search,
  social,
  solanaSponsorship,
  sponsorship,
  sports,
  favorites,
  tokens,
  transactions,
  upOrDown,
  mpcService,
  sharedLinks,
];
