import { account } from './account/account.ts';
import { analytics } from './analytics.ts';
import { appVersions } from './appVersions.ts';
import { restServices } from './backend/restServices.ts';
import { evmNodes } from './chains/evm/rpc.ts';
import { solanaNode } from './chains/solana/solana.ts';
import { walletTransactions } from './chains/venue/walletTransactions.ts';
import { controls } from './controls.ts';
import { identity } from './identity/identity.ts';
import { insights } from './insights/insights.ts';
import { liveSocket } from './live/liveSocket.ts';
import { markets } from './markets/markets.ts';
import type { Service } from './sandbox.ts';
import { mpcService } from './wallets/mpcService.ts';

/** Everything the sandbox plays: one line for each service. */
export const services: readonly Service[] = [
  controls,
  appVersions,
  account,
  analytics,
  identity,
  mpcService,
  markets,
  insights,
  liveSocket,
  restServices,
  evmNodes,
  solanaNode,
  walletTransactions,
];
