import { normalizeAddress } from '@/core/assets/identity/assetKey';
import { KNOWN_TOKENS } from '@/core/assets/identity/knownTokens';
import { APP_CHAIN } from '@/core/sdk/chains';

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
  KNOWN_TOKENS[chain]?.[normalizeAddress(chain, address.trim())] ?? null;

/** Whether an address may receive money at all. Where the chain gives no answer, only tokens that the app knows are refused. */
export async function checkContractRecipient(
  address: string,
  chain: string,
): Promise<ContractRecipientCheck> {
  const tokenSymbol = findKnownTokenContract(address, chain);
  return tokenSymbol || (chain === APP_CHAIN.SOLANA && (await isOfToken(address.trim())))
    ? { verdict: CONTRACT_RECIPIENT_VERDICT.BLOCKED_TOKEN_CONTRACT, tokenSymbol }
    : NO_CONTRACT_RECIPIENT;
}

/** Explorers list such addresses beside those of wallets. */
async function isOfToken(address: string): Promise<boolean> {
  const { solanaService } = await import('@/core/chains/solana/SolanaService');
  return solanaService.isOfToken(address).catch(() => false);
}
