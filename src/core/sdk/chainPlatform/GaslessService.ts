import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { AnyText, anyRecord, FilledText, maybe, plainObject } from '@/core/schemas';
import { BaseService } from '../BaseService';
import { readAnswer } from '../readAnswer';
import { isIdempotencyKey } from './idempotencyKey';

export interface EvmCall {
  to: string;
  /** "0x" and the call data in hex. */
  data: string;
  /** Wei as decimal text. */
  value: string;
}

/** The person's authorization to run the sponsor's contract on their account, for one transaction. */
export interface DelegationAuthorization {
  chainId: number;
  contractAddress: string;
  nonce: number;
  r: string;
  s: string;
  yParity: 0 | 1;
}

/**
 * A sponsored EVM transaction from its preparation until it settles. Only its id and status are there in every answer;
 * `validatePreparedIntent` looks for what must be there before anything is signed.
 */
const EvmSponsorshipIntent = v.pipe(
  anyRecord(),
  v.object({
    intentId: FilledText,
    /** "PREPARED", "SIGNING", "SIGNED", "SUBMISSION_UNKNOWN", and at its end "CONFIRMED", "FAILED" or "EXPIRED". */
    status: FilledText,
    chainId: maybe(v.number()),
    txType: AnyText,
    userAddress: AnyText,
    /** The 32-byte hash that the person signs. */
    ethSignedHash: AnyText,
    expiresAt: AnyText,
    needs7702: maybe(v.boolean()),
    /** Null when no authorization is needed. */
    authHash: maybe(v.nullable(v.string())),
    authorizationData: maybe(
      v.nullable(v.object({ chainId: v.number(), contractAddress: FilledText, nonce: v.number() })),
    ),
    txHash: maybe(FilledText),
    errorCode: maybe(FilledText),
    failureReason: maybe(FilledText),
  }),
);
export type EvmSponsorshipIntent = v.InferOutput<typeof EvmSponsorshipIntent>;

/** Settled once `status` is "CONFIRMED", "FAILED" or "EXPIRED". */
const SolanaSponsorshipIntent = v.pipe(
  anyRecord(),
  v.looseObject({ intentId: FilledText, status: FilledText }),
);
type SolanaSponsorshipIntent = v.InferOutput<typeof SolanaSponsorshipIntent>;

const EvmConfig = plainObject({ treasuryAddress: maybe(FilledText) });
const MoonPaySolanaConfig = plainObject({ publicKey: maybe(FilledText) });
const RelayedTransaction = plainObject({ signature: maybe(FilledText) });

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
  async createEvmSponsorshipIntent(
    chainId: number,
    calls: readonly EvmCall[],
    txType: string,
    idempotencyKey: string,
  ): Promise<EvmSponsorshipIntent> {
    const headers = { 'Idempotency-Key': idempotencyKey };
    const body = { chainId, calls, txType };
    return readAnswer(
      EvmSponsorshipIntent,
      await this.post('/v2/evm-sponsorship/intents', body, { headers }),
    );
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
    const body = { innerSignature, ...(authorization && { authorization }) };
    return readAnswer(EvmSponsorshipIntent, await this.post(path, body, { headers }));
  }

  async getEvmSponsorshipIntent(intentId: string): Promise<EvmSponsorshipIntent> {
    const path = `/v2/evm-sponsorship/intents/${segment(intentId)}`;
    return readAnswer(EvmSponsorshipIntent, await this.get(path));
  }

  getSolanaSponsorshipCapabilities(): Promise<unknown> {
    return this.get('/v2/solana-sponsorship/capabilities');
  }

  async createSolanaSponsorshipIntent(
    operation: object,
    idempotencyKey: string,
  ): Promise<SolanaSponsorshipIntent> {
    const headers = { 'Idempotency-Key': idempotencyKey };
    const answer = await this.post('/v2/solana-sponsorship/intents', { operation }, { headers });
    return readAnswer(SolanaSponsorshipIntent, answer);
  }

  async submitSolanaSponsorshipIntent(
    intentId: string,
    userSignatureBase64: string,
  ): Promise<SolanaSponsorshipIntent> {
    if (!isCanonicalSolanaSignatureBase64(userSignatureBase64)) {
      throw new Error('Solana sponsorship requires a canonical padded Base64 64-byte signature.');
    }
    const path = `/v2/solana-sponsorship/intents/${segment(intentId)}/submissions`;
    return readAnswer(SolanaSponsorshipIntent, await this.post(path, { userSignatureBase64 }));
  }

  async getSolanaSponsorshipIntent(intentId: string): Promise<SolanaSponsorshipIntent> {
    const path = `/v2/solana-sponsorship/intents/${segment(intentId)}`;
    return readAnswer(SolanaSponsorshipIntent, await this.get(path));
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
  async getEvmConfig(): Promise<v.InferOutput<typeof EvmConfig>> {
    return readAnswer(EvmConfig, await this.get('/gasless/evm/config'));
  }

  /** `publicKey` is the fee payer that a transfer for a MoonPay transaction is built for. */
  async getMoonPaySolanaConfig(): Promise<v.InferOutput<typeof MoonPaySolanaConfig>> {
    return readAnswer(MoonPaySolanaConfig, await this.get('/gasless/solana/moonpay/config'));
  }

  async relayMoonPaySolana(
    transactionBase64: string,
    transactionId: string,
  ): Promise<v.InferOutput<typeof RelayedTransaction>> {
    const body = { transactionBase64, transactionId };
    return readAnswer(RelayedTransaction, await this.post('/gasless/solana/moonpay/relay', body));
  }
}
