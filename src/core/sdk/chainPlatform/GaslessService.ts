import { segment } from '@/core/backendPaths';
import { BaseService } from '../BaseService';
import { isIdempotencyKey } from './idempotencyKey';

export interface EvmCall {
  to: string;
  /** "0x" and the call data in hex. */
  data: string;
  /** Wei as decimal text. */
  value: string;
}

/** The person's leave to run the sponsor's contract on their account, for one transaction. */
export interface DelegationAuthorization {
  chainId: number;
  contractAddress: string;
  nonce: number;
  r: string;
  s: string;
  yParity: 0 | 1;
}

/** A sponsored EVM transaction from its preparation until it settles. Passed on as the backend sent it. */
export interface EvmSponsorshipIntent {
  intentId: string;
  status: 'PREPARED' | 'SIGNING' | 'SIGNED' | 'SUBMISSION_UNKNOWN' | 'CONFIRMED' | 'FAILED' | 'EXPIRED';
  chainId: number;
  txType: string;
  userAddress: string;
  /** The 32-byte hash that the person signs. */
  ethSignedHash: string;
  expiresAt: string;
  needs7702: boolean;
  authHash: string | null;
  authorizationData: { chainId: number; contractAddress: string; nonce: number } | null;
  txHash?: string | null;
  errorCode?: string | null;
  failureReason?: string | null;
}

/** Settled once `status` is "CONFIRMED", "FAILED" or "EXPIRED". */
interface SolanaSponsorshipIntent {
  intentId: string;
  status: string;
  [field: string]: unknown;
}

/**
 * 64 bytes in the one padded Base64 text that stands for them. The 86th character carries two bits only, so
 * just four letters can stand there.
 */
export function isCanonicalSolanaSignatureBase64(value: unknown): value is string {
  return typeof value === 'string' && /^[A-Za-z0-9+/]{85}[AQgw]==$/.test(value);
}

/** Transactions whose network fee the backend pays. */
export class GaslessService extends BaseService {
  getEvmSponsorshipCapabilities(): Promise<unknown> {
    return this.get('/v2/evm-sponsorship/capabilities');
  }

  /** The key is new for each new intent. */
  createEvmSponsorshipIntent(
    chainId: number,
    calls: readonly EvmCall[],
    txType: string,
    idempotencyKey: string,
  ): Promise<EvmSponsorshipIntent> {
    const headers = { 'Idempotency-Key': idempotencyKey };
    return this.post('/v2/evm-sponsorship/intents', { chainId, calls, txType }, { headers });
  }

  /** Every repeat of one submission carries the same key. */
  async submitEvmSponsorshipIntent(
    intentId: string,
    innerSignature: string,
    authorization?: DelegationAuthorization | null,
    idempotencyKey?: string,
  ): Promise<EvmSponsorshipIntent> {
    if (!/^0x[0-9a-fA-F]{130}$/.test(innerSignature)) {
      throw new Error('EVM sponsorship requires a canonical 65-byte hex signature.');
    }
    if (idempotencyKey !== undefined && !isIdempotencyKey(idempotencyKey)) {
      throw new Error('EVM sponsorship submission requires a valid idempotency key.');
    }
    const path = `/v2/evm-sponsorship/intents/${segment(intentId)}/submissions`;
    const headers = idempotencyKey ? { 'Idempotency-Key': idempotencyKey } : undefined;
    return this.post(path, { innerSignature, ...(authorization && { authorization }) }, { headers });
  }

  getEvmSponsorshipIntent(intentId: string): Promise<EvmSponsorshipIntent> {
    return this.get(`/v2/evm-sponsorship/intents/${segment(intentId)}`);
  }

  getSolanaSponsorshipCapabilities(): Promise<unknown> {
    return this.get('/v2/solana-sponsorship/capabilities');
  }

  createSolanaSponsorshipIntent(operation: object, idempotencyKey: string): Promise<SolanaSponsorshipIntent> {
    const headers = { 'Idempotency-Key': idempotencyKey };
    return this.post('/v2/solana-sponsorship/intents', { operation }, { headers });
  }

  async submitSolanaSponsorshipIntent(
    intentId: string,
    userSignatureBase64: string,
  ): Promise<SolanaSponsorshipIntent> {
    if (!isCanonicalSolanaSignatureBase64(userSignatureBase64)) {
      throw new Error('Solana sponsorship requires a canonical padded Base64 64-byte signature.');
    }
    const path = `/v2/solana-sponsorship/intents/${segment(intentId)}/submissions`;
    return this.post(path, { userSignatureBase64 });
  }

  getSolanaSponsorshipIntent(intentId: string): Promise<SolanaSponsorshipIntent> {
    return this.get(`/v2/solana-sponsorship/intents/${segment(intentId)}`);
  }

  /** The older way: one request prepares, the next one relays. */
  prepare(userAddress: string, chainId: number, calls: readonly EvmCall[], txType: string): Promise<unknown> {
    return this.post('/gasless/prepare', { userAddress, chainId, calls, txType });
  }

  relay(
    userAddress: string,
    chainId: number,
    calls: readonly EvmCall[],
    innerSignature: string,
    txType: string,
    authorization?: DelegationAuthorization | null,
  ): Promise<unknown> {
    const body = { userAddress, chainId, calls, innerSignature, txType, authorization };
    return this.post('/gasless/relay', body);
  }

  /** `treasuryAddress` receives the sponsorship fee. */
  getEvmConfig(): Promise<{ treasuryAddress?: string; [field: string]: unknown }> {
    return this.get('/gasless/evm/config');
  }

  /** `publicKey` is the fee payer that a transfer for a MoonPay transaction is built for. */
  getMoonPaySolanaConfig(): Promise<{ publicKey?: string; [field: string]: unknown }> {
    return this.get('/gasless/solana/moonpay/config');
  }

  relayMoonPaySolana(
    transactionBase64: string,
    transactionId: string,
  ): Promise<{ signature?: string; [field: string]: unknown }> {
    return this.post('/gasless/solana/moonpay/relay', { transactionBase64, transactionId });
  }
}
