import { trustedContracts } from '@/core/sdk/environment';
import { Review } from '@/core/wallet/signing/review';

/** The sandbox's. */
const SANDBOX_CONTRACT = '0x077bd31369af125fce482a51513e0ddbf2b0fac1';

/**
 * The contracts that the sponsor may ask a wallet to run, so that it can pay for the wallet's transactions. Such a
 * contract can do anything with the wallet's money: a build for another world has to name it. Until it does, wallets
 * that don't run one yet pay for themselves.
 */
export const SPONSOR_CONTRACTS = trustedContracts(process.env.EXPO_PUBLIC_SPONSOR_CONTRACT, SANDBOX_CONTRACT);

interface Delegation {
  chainId: number;
  contractAddress: string;
  nonce: number;
}

/** The authorization for a contract to run on the wallet's account, as its hash is signed (EIP-7702). */
export const reviewDelegation = ({ chainId, contractAddress, nonce }: Delegation): Review<string> =>
  new Review('sponsorship authorization', async (hash) => {
    const { hashAuthorization } = await import('viem/utils');
    const address = contractAddress.toLowerCase() as `0x${string}`;
    return [
      !SPONSOR_CONTRACTS.includes(address) && `contract ${contractAddress}`,
      hash.toLowerCase() !== hashAuthorization({ chainId, address, nonce }) && 'the hash of something else',
    ];
  });
