import type { SocialAuthor } from './records/postRecords';

export function shortWallet(address: string | null | undefined): string {
  if (!address || address.length <= 10) return address ?? '';
  return `${address.slice(0, 6)}...${address.slice(-4)}`;
}

/** The name of a wallet on Polymarket. Names that the venue made up of the address say less than its short form. */
export function getPolymarketTraderDisplayName({
  userName,
  proxyWallet,
}: {
  userName?: string | null;
  proxyWallet: string;
}): string {
  const name = userName?.trim();
  return name && !/^0x[0-9a-f]{40}(-\d{10,})?$/i.test(name) ? name : shortWallet(proxyWallet);
}

type Named = Pick<SocialAuthor, 'displayName' | 'username' | 'walletAddress'>;

export const getSocialProfileName = ({ displayName, username, walletAddress }: Named): string =>
  displayName || username || shortWallet(walletAddress);

/** A name that the system gave to somebody who has not chosen one yet. */
export const isGeneratedSocialUsername = (username: string): boolean =>
  /^nv_[a-z0-9]{1,10}(_[a-z0-9]{1,4})?$/i.test(username.trim());
