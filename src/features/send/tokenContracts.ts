import { KNOWN_TOKENS } from '@/core/assets/identity/knownTokens';

export const CONTRACT_RECIPIENT_VERDICT = {
  WALLET: 'wallet',
  BLOCKED_TOKEN_CONTRACT: 'blocked_token_contract',
} as const;

export interface ContractRecipientCheck {
  verdict: (typeof CONTRACT_RECIPIENT_VERDICT)[keyof typeof CONTRACT_RECIPIENT_VERDICT];
  tokenSymbol: string | null;
}

export const NO_CONTRACT_RECIPIENT: ContractRecipientCheck = {
  verdict: CONTRACT_RECIPIENT_VERDICT.WALLET,
  tokenSymbol: null,
};

/**
 * The symbol of the token whose contract stands at an address; null for any other address. People copy such addresses by
 * mistake, and what is sent there is gone.
 */
export const findKnownTokenContract = (address: string, chain: string): string | null =>
  KNOWN_TOKENS[chain]?.[address.trim().toLowerCase()] ?? null;

/** Whether an address may receive money at all. */
export function checkContractRecipient(address: string, chain: string): ContractRecipientCheck {
  const tokenSymbol = findKnownTokenContract(address, chain);
  if (!tokenSymbol) return NO_CONTRACT_RECIPIENT;
  return { verdict: CONTRACT_RECIPIENT_VERDICT.BLOCKED_TOKEN_CONTRACT, tokenSymbol };
}
