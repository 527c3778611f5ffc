import type { UserProfile } from '@/core/auth/authStore';
import { APP_CHAIN } from '@/core/sdk/chains';
import { readDiscordAccount } from './links/useDiscordLink';
import { readTelegramAccount } from './links/useTelegramLink';
import { readXAccount } from './links/useXLink';

/** One address on one chain. */
export interface WalletEntry {
  chain: string;
  address: string;
}

const EVM_CHAINS = [APP_CHAIN.ROBINHOOD, APP_CHAIN.BSC, APP_CHAIN.BASE, APP_CHAIN.POLYGON];

/** The wallets and linked accounts of a profile, as screens show them. */
export function readAccountConnections(user: UserProfile | null | undefined) {
  const discordAccount = readDiscordAccount(user?.discord);
  const xAccount = readXAccount(user?.x);
  const telegramAccount = readTelegramAccount(user?.telegram);
  const wallets = [
    { chain: APP_CHAIN.SOLANA, address: user?.solWallet },
    ...EVM_CHAINS.map((chain) => ({ chain, address: user?.bnbWallet })),
  ];
  return {
    activeWallets: wallets.flatMap(({ chain, address }): WalletEntry[] =>
      address ? [{ chain, address }] : [],
    ),
    discordAccount,
    xAccount,
    telegramAccount,
    discordDisplayName: discordAccount?.globalName || discordAccount?.username || undefined,
    xDisplayName: xAccount?.name || asHandle(xAccount?.username),
    telegramDisplayName: asHandle(telegramAccount?.username),
  };
}

const asHandle = (username: string | null | undefined) => (username ? `@${username}` : undefined);
