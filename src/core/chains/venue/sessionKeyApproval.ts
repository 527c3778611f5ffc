import { isRecord } from '@/core/records';
import { serverNow } from '@/core/serverClock';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import {
  type DepositWalletTypedData,
  hasExactKeys,
  hasExpectedDepositWalletBatchTypes,
} from './depositWallet';
import {
  POLYMARKET_CHAIN_ID,
  POLYMARKET_DEPOSIT_WALLET_DOMAIN_NAME,
  POLYMARKET_DEPOSIT_WALLET_DOMAIN_VERSION,
} from './polymarket';
import type { VenueWalletCall } from './walletCalls';

/** A person lets another key trade for their deposit wallet, or takes that back. */
export interface SessionKeyApproval {
  typedData: DepositWalletTypedData;
  depositWalletAddress: string;
  sessionSignerAddress: string;
  scopes: readonly string[];
  /** Anything but "authorize" revokes. */
  action: string;
  /** Seconds since the epoch. */
  validUntil?: string | number | null;
  ownerAddress: string;
}

/** Refuses typed data that does anything else than what the person has reviewed, which it gives. */
export async function checkSessionKeyApproval(approval: SessionKeyApproval): Promise<VenueWalletCall> {
  const { typedData, depositWalletAddress, scopes } = approval;
  if (!Array.isArray(scopes) || scopes.length !== 1 || scopes[0] !== 'CLOB') {
    throw new Error('Only CLOB trading access can be approved for a Session Key');
  }
  if (!isRecord(typedData?.domain) || !isRecord(typedData.types) || !isRecord(typedData.message)) {
    throw new Error('The prepared Session Key approval is incomplete');
  }
  const call = findOnlyCall(typedData, depositWalletAddress);
  if (!call) {
    throw new Error('The prepared Session Key approval does not match the reviewed Deposit Wallet');
  }
  const expectedData = await encodeAction(approval).catch(() => {
    throw new Error('The prepared Session Key action is invalid');
  });
  const isReviewed =
    isRecord(call) &&
    hasExactKeys(call, ['target', 'value', 'data']) &&
    sameEvmAddress(String(call.target), depositWalletAddress) &&
    /^(0+|0x0+)$/.test(String(call.value)) &&
    String(call.data).toLowerCase() === expectedData.toLowerCase();
  if (!isReviewed) throw new Error('The prepared Session Key call does not match the reviewed permission');
  return { to: depositWalletAddress, value: '0', data: expectedData };
}

function findOnlyCall(
  { domain, types, primaryType, message }: DepositWalletTypedData,
  wallet: string,
): unknown {
  const { nonce, deadline, calls } = message;
  const isExpected =
    primaryType === 'Batch' &&
    hasExactKeys(domain, ['name', 'version', 'chainId', 'verifyingContract']) &&
    hasExpectedDepositWalletBatchTypes(types) &&
    hasExactKeys(message, ['wallet', 'nonce', 'deadline', 'calls']) &&
    domain.name === POLYMARKET_DEPOSIT_WALLET_DOMAIN_NAME &&
    String(domain.version) === POLYMARKET_DEPOSIT_WALLET_DOMAIN_VERSION &&
    Number(domain.chainId) === POLYMARKET_CHAIN_ID &&
    sameEvmAddress(String(domain.verifyingContract), wallet) &&
    sameEvmAddress(String(message.wallet), wallet) &&
    /^\d+$/.test(String(nonce)) &&
    /^\d+$/.test(String(deadline)) &&
    Number(deadline) > Math.floor(serverNow() / 1000) + 10;
  return isExpected && Array.isArray(calls) && calls.length === 1 ? calls[0] : undefined;
}

async function encodeAction({
  action,
  sessionSignerAddress,
  validUntil,
}: SessionKeyApproval): Promise<string> {
  const { encodeFunctionData, parseAbi } = await import('viem/utils');
  const abi = parseAbi([
    'function authorizeSessionSigner(address sessionSigner, uint256 validUntil)',
    'function revokeSessionSigner(address sessionSigner)',
  ]);
  const signer = sessionSignerAddress as `0x${string}`;
  return action === 'authorize'
    ? encodeFunctionData({
        abi,
        functionName: 'authorizeSessionSigner',
        args: [signer, BigInt(validUntil || 0)],
      })
    : encodeFunctionData({ abi, functionName: 'revokeSessionSigner', args: [signer] });
}
