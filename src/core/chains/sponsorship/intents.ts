import { readText } from '@/core/records';
import type {
  DelegationAuthorization,
  EvmCall,
  EvmSponsorshipIntent,
} from '@/core/sdk/chainPlatform/GaslessService';
import { NuvraError } from '@/core/sdk/NuvraError';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { serverNow } from '@/core/serverClock';
import { noteOwner, OwnerChangedError, type WorkOwner } from '@/core/session/owner';
import { getMPCEVMAddress } from '@/core/wallet/signing/chainSigning';
import { NotReviewedError, Review } from '@/core/wallet/signing/review';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { signHashWithMPC } from '@/core/wallet/signing/signWithMPC';
import { delay } from '../delay';
import { waitForTurn } from './askChain';
import type { GaslessTxType } from './gasless';
import { reviewDelegation, SPONSOR_CONTRACTS } from './sponsorContract';
import { parseAuthorizationSignature } from './sponsoredCalls';

/** One sponsored execution, as the backend prepares it and the wallet signs it. */

export type SponsorshipSdk = Pick<NuvraSDK, 'gasless'>;

export const createEvmSponsorshipIntent = (
  sdk: SponsorshipSdk,
  chainId: number,
  calls: readonly EvmCall[],
  txType: GaslessTxType,
  idempotencyKey: string,
): Promise<EvmSponsorshipIntent> =>
  sdk.gasless.createEvmSponsorshipIntent(chainId, calls, txType, idempotencyKey);

/** Every submission of an intent carries the same key, so that the backend takes it once. */
export function getEvmSponsorshipSubmissionIdempotencyKey(intentId: string): string {
  const id = intentId.trim();
  if (!id) throw new Error('A sponsorship intent ID is required for submission.');
  return `evm-sponsorship-submit:${id}`;
}

export const submitEvmSponsorshipIntent = async (
  sdk: SponsorshipSdk,
  intentId: string,
  innerSignature: string,
  authorization?: DelegationAuthorization | null,
  idempotencyKey = getEvmSponsorshipSubmissionIdempotencyKey(intentId),
): Promise<EvmSponsorshipIntent> =>
  sdk.gasless.submitEvmSponsorshipIntent(intentId, innerSignature, authorization, idempotencyKey);

export const getEvmSponsorshipIntent = (
  sdk: SponsorshipSdk,
  intentId: string,
): Promise<EvmSponsorshipIntent> => sdk.gasless.getEvmSponsorshipIntent(intentId);

/** The older endpoints. No flow uses them. */
export const gaslessPrepare = (
  sdk: SponsorshipSdk,
  ...request: Parameters<NuvraSDK['gasless']['prepare']>
): Promise<unknown> => sdk.gasless.prepare(...request);

export const gaslessRelay = (
  sdk: SponsorshipSdk,
  ...request: Parameters<NuvraSDK['gasless']['relay']>
): Promise<unknown> => sdk.gasless.relay(...request);

const CREATION_TRIES = 3;

/**
 * Tries again only when the backend may not have seen the request; the key makes all tries one. Whoever has waited for
 * an answer in vain has waited long enough.
 */
export async function retryPrepare(
  create: () => Promise<EvmSponsorshipIntent>,
): Promise<EvmSponsorshipIntent> {
  for (let attempt = 1; ; attempt += 1) {
    try {
      return await create();
    } catch (error) {
      if (attempt === CREATION_TRIES || !isRetryableApiError(error)) throw error;
    }
    await delay(250 * attempt);
  }
}

function isRetryableApiError(error: unknown): boolean {
  if (!(error instanceof NuvraError)) return false;
  const { code, status } = error;
  return code !== 'TIMEOUT' && (code === 'NETWORK_ERROR' || status === 0 || status >= 500);
}

const isHash = (value: unknown): value is string =>
  typeof value === 'string' && /^0x[\da-f]{64}$/i.test(value);

interface ExpectedIntent {
  chainId: number;
  userAddress: string;
  txType: GaslessTxType;
}

/** Nothing is signed for an intent that is not exactly what was asked for. */
export function validatePreparedIntent(intent: EvmSponsorshipIntent, expected: ExpectedIntent): void {
  const { intentId, status, chainId, txType, userAddress, ethSignedHash, expiresAt } = intent;
  if (
    // Without its id it could neither be submitted nor followed.
    !readText(intentId)?.trim() ||
    status !== 'PREPARED' ||
    chainId !== expected.chainId ||
    txType !== expected.txType ||
    !sameEvmAddress(userAddress, expected.userAddress) ||
    !isHash(ethSignedHash) ||
    Date.parse(expiresAt) <= serverNow()
  ) {
    throw new Error('Backend returned an invalid EVM sponsorship intent.');
  }
  const { needs7702, authHash, authorizationData } = intent;
  const isConsistent =
    authHash !== undefined &&
    authorizationData !== undefined &&
    needs7702 === (authHash !== null && authorizationData !== null) &&
    (authHash === null || isHash(authHash)) &&
    (authorizationData === null || authorizationData.chainId === expected.chainId);
  if (!isConsistent) throw new Error('Backend returned inconsistent EIP-7702 authorization data.');
  if (SPONSOR_CONTRACTS.length === 0) throw new Error('This build knows no sponsor.');
}

export interface SignedIntent {
  intentId: string;
  chainId: number | undefined;
  innerSignature: string;
  authorization: DelegationAuthorization | null;
}

export async function signIntent(intent: EvmSponsorshipIntent, owner: WorkOwner): Promise<SignedIntent> {
  const { intentId, ethSignedHash, needs7702, authHash, authorizationData } = intent;
  owner.assertCurrent();
  let authorization: DelegationAuthorization | null = null;
  // First, so that nothing at all is signed for a foreign contract.
  if (needs7702 && authHash && authorizationData) {
    const { chainId, contractAddress, nonce } = authorizationData;
    await owner.settle(waitForTurn(intent));
    const signature = await owner.settle(signHashWithMPC(authHash, reviewDelegation(authorizationData)));
    authorization = parseAuthorizationSignature(signature, chainId, contractAddress, nonce);
  }
  const innerSignature = await owner.settle(signHashWithMPC(ethSignedHash, SPONSORED_CALLS));
  return { intentId, chainId: intent.chainId, innerSignature, authorization };
}

/**
 * The calls are the app's own, and were compared before the sponsor heard of them. How its contract makes a hash of
 * them, only the sponsor knows: whoever names one in the build trusts every hash of its answers.
 */
const SPONSORED_CALLS = new Review<string>('sponsored calls', () => [
  SPONSOR_CONTRACTS.length === 0 && 'a hash of unknown content, in a build that names no sponsor',
]);

/** Who asks for the sponsored transaction. With another person or another wallet, all work on it ends. */
export const noteSponsoredOwner = (): WorkOwner => noteOwner({ account: getMPCEVMAddress });

/**
 * Another person, or something else to sign than was reviewed: neither is a failure of the sponsorship, nor ever a
 * reason to pay for the transaction instead.
 */
export function rethrowLastWord(error: unknown): void {
  if (error instanceof OwnerChangedError || error instanceof NotReviewedError) throw error;
}
