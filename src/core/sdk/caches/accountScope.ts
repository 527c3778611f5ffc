export interface ScopedAccount {
  userId?: string | number | null;
  username?: string | null;
  solanaAddress?: string | null;
  evmAddress?: string | null;
}

/** Names a person and their wallets, so that two people on one device never meet each other's records. */
export function formatAccountScope({ userId, username, solanaAddress, evmAddress }: ScopedAccount): string {
  const person = String(userId ?? '') || username || 'anonymous';
  return `user:${person}|solana:${solanaAddress || '-'}|eip155:${evmAddress || '-'}`;
}
