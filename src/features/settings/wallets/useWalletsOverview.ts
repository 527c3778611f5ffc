import { HIDDEN } from '@/core/assets/formatters/hidden';
import { selectIsBalanceHidden, usePortfolioStore } from '@/core/assets/portfolio/portfolioStore';
import type { PortfolioToken } from '@/core/assets/portfolio/portfolioToken';
import { isPredictionCashToken } from '@/core/assets/portfolio/predictionCash';
import { usePortfolioData } from '@/core/assets/portfolio/usePortfolioData';
import { usePortfolioGateway } from '@/core/assets/portfolio/usePortfolioGateway';
import { formatWorth, useWorth, type Worth } from '@/core/assets/prices/useWorth';
import { getPortfolioTokenVisibility } from '@/core/assets/selector/selectorToken';
import { useAuth } from '@/core/auth/AuthProvider';
import { getReadState } from '@/core/query/readState';
import { APP_CHAIN } from '@/core/sdk/chains';

export interface OverviewWallet {
  /** A chain key, or "evm" for the address that all EVM chains share. */
  chain: string;
  label?: string;
  /** In the table of chain logos; else the chain's own. */
  logoKey?: string;
  address: string;
  /** A dollar text. */
  balance?: string;
}

export const ALL_WALLET_CHAINS = 'all';
/** Stands for a figure that isn't known yet. */
const UNKNOWN = '—';

/** What lies in a wallet of the person's own. Cash for bets lies with the venue. */
const liesInWallet = (token: PortfolioToken) =>
  !isPredictionCashToken(token) && getPortfolioTokenVisibility(token) === 'visible';

const isOnSolana = ({ chainID }: PortfolioToken) => chainID === APP_CHAIN.SOLANA;

/** The person's wallets with what they hold, and the one that they look at. */
export function useWalletsOverview() {
  const { user } = useAuth();
  // All that lies on Solana comes from here, whatever the nodes of other chains say.
  const { read } = usePortfolioData();
  const { getPortfolio, isComplete, hasFailed, reloadPortfolioInStealth } = usePortfolioGateway();
  const isHidden = usePortfolioStore(selectIsBalanceHidden);
  const { selectedChain, setSelectedChain } = usePortfolioStore();
  const held = getPortfolio().filter(liesInWallet);
  const solana = useWorth(held.filter(isOnSolana));
  const evm = useWorth(held.filter((token) => !isOnSolana(token)));
  const show = (worth: Worth, isKnown = isComplete) =>
    isHidden ? HIDDEN : isKnown ? formatWorth(worth) : UNKNOWN;

  const wallets: OverviewWallet[] = [];
  if (user?.solWallet) {
    const { solWallet: address } = user;
    const balance = show(solana, getReadState([read]) === 'complete');
    wallets.push({ chain: APP_CHAIN.SOLANA, label: 'Solana', address, balance });
  }
  if (user?.bnbWallet) {
    wallets.push({ chain: 'evm', label: 'EVM', address: user.bnbWallet, balance: show(evm) });
  }
  return {
    user,
    wallets,
    total: show({ usd: solana.usd + evm.usd, isWhole: solana.isWhole && evm.isWhole }),
    hasFailed,
    retry: () => void reloadPortfolioInStealth(),
    selectedChain,
    setSelectedChain,
  };
}
