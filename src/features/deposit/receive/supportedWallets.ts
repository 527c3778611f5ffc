import { env } from '@/core/sdk/environment';

/** Another wallet app, from which the person can send to this one. */
export interface ExternalWallet {
  id: string;
  name: string;
  /** Opens the app, and tells whether it is installed. The phone answers only for schemes in app.config.ts. */
  scheme: string;
  deepLink: string;
  icon: string;
  /** By chain key. */
  supportedChains: readonly string[];
}

const wallet = (
  id: string,
  name: string,
  scheme: string,
  supportedChains: readonly string[],
  deepLink = scheme,
): ExternalWallet => ({
  id,
  name,
  scheme,
  deepLink,
  icon: `${env.CDN_URL}/assets/wallets/${id}.png`,
  supportedChains,
});

export const SUPPORTED_WALLETS: readonly ExternalWallet[] = [
  wallet('metamask', 'MetaMask', 'metamask://', ['bsc', 'base', 'solana'], 'https://metamask.app.link/send'),
  wallet('phantom', 'Phantom', 'phantom://', ['solana', 'bsc']),
  wallet('slush', 'Slush', 'slush://', ['sui']),
  wallet('trustwallet', 'Trust Wallet', 'trust://', ['bsc', 'solana', 'base']),
  wallet('rabby', 'Rabby Wallet', 'rabby://', ['bsc']),
  wallet('solflare', 'Solflare', 'solflare://', ['solana']),
  wallet('binance', 'Binance', 'bnc://', ['bsc', 'solana', 'sui']),
];

/** What Trust Wallet calls the chains. */
export const TRUST_WALLET_COIN_IDS: Readonly<Record<string, number | undefined>> = {
  solana: 501,
  bsc: 20000714,
  base: 8453,
  ethereum: 60,
};

export interface SendDeepLinkParams {
  /** A chain key. */
  chain: string;
  /** Where the money shall go. */
  address?: string;
  amount?: string | number;
  tokenContractAddress?: string;
  /** The same for Solana; the other wins. */
  mint?: string;
}

/** A link on which the wallet opens its filled-in send screen. Undefined when it has none for this chain. */
export function buildSendDeepLink({ id }: ExternalWallet, params: SendDeepLinkParams): string | undefined {
  const { chain, address, amount, tokenContractAddress: token = params.mint } = params;
  if (!chain || !address) return undefined;
  if (id === 'trustwallet') {
    const coin = TRUST_WALLET_COIN_IDS[chain];
    if (coin === undefined) return undefined;
    const asset = `c${coin}${token ? `_t${token}` : ''}`;
    return `trust://send?asset=${asset}&address=${address}${amount ? `&amount=${amount}` : ''}`;
  }
  // The link knows Solana only: with another chain's address in it the money would be sent nowhere.
  if ((id !== 'phantom' && id !== 'solflare') || chain !== 'solana') return undefined;
  const query = [amount && `amount=${amount}`, token && `spl-token=${token}`].filter(Boolean).join('&');
  return `solana:${address}${query && `?${query}`}`;
}
