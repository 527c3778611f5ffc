/*
 * Takes an account through the steps that a venue asks for before it may trade, sending each one
 * through the shared `PredictionsTransport` and checking most answers against a schema before the
 * caller sees them. Nothing is kept between the calls: typed data, a nonce or a proxy address that
 * one step returns must be signed or carried into the next by the caller. The preparing calls hand
 * back what is to be signed, and the verifying and executing ones take the signature.
 */
import * as v from 'valibot';
import { predictionsPaths } from '@/core/backendPaths';
import { anyRecord, Figure, KnownFigure, maybe, plainObject, whenGiven } from '@/core/schemas';
import { readAccepted, readAnswer } from '@/core/sdk/readAnswer';
import type { TypedDataRecord } from '../purchases/purchaseRecords';
import type { PredictionsTransport } from '../transport/PredictionsTransport';

/** A challenge to sign: typed data, or a plain message. */
const AuthChallenge = plainObject({
  typedData: whenGiven(anyRecord<TypedDataRecord>()),
  message: whenGiven(v.string()),
});

export interface VerifyAuthRequest {
  platform: string;
  signature: string;
  signerAddress: string;
  message?: string;
  timestamp?: string | number;
  nonce?: string | number;
  proxyAddress?: string;
  walletType?: string;
}

/**
 * A plain record of fields and not a schema, so that it can be spread into `SetupStatus` as well
 * as wrapped on its own. A field changed here changes both answers.
 */
const approvals = {
  needsApproval: maybe(v.boolean()),
  nextAction: maybe(v.string()),
  /** A flag, or how many of `total` are approved. */
  approved: maybe(v.union([v.boolean(), KnownFigure])),
  total: Figure,
};
const ApprovalStatus = plainObject(approvals);
export type ApprovalStatus = v.InferOutput<typeof ApprovalStatus>;

const SetupStatus = plainObject({
  ...approvals,
  proxyAddress: maybe(v.string()),
  proxyDeployed: maybe(v.boolean()),
  credentialsStored: maybe(v.boolean()),
  tradeReady: maybe(v.boolean()),
});
export type SetupStatus = v.InferOutput<typeof SetupStatus>;

const PreparedSetup = plainObject({
  proxyAddress: maybe(v.string()),
  noSetupRequired: maybe(v.boolean()),
  typedData: whenGiven(anyRecord<TypedDataRecord>()),
  noUserSignatureRequired: maybe(v.boolean()),
});

/**
 * The fallback turns an answer of another shape into an empty record, so a setup that went through
 * is not reported as failed over its wording. The caller must then do without `proxyAddress`. A
 * request that fails still rejects.
 */
const MadeSetup = v.fallback(plainObject({ proxyAddress: maybe(v.string()) }), {});

export interface ExecuteSetupRequest {
  address: string;
  walletType: string;
  signature?: string;
  platform: string;
}

/**
 * The union converts nothing: a nonce that arrives as the number 7 stays a number until the caller
 * writes `String(nonce)`.
 */
const NumberText = v.union([v.string(), v.number()]);

/** Null when nothing is missing. */
const PreparedApprovals = v.nullish(
  v.object({
    typedData: anyRecord<TypedDataRecord>(),
    nonce: whenGiven(NumberText),
    deadline: whenGiven(NumberText),
    preparationId: whenGiven(v.string()),
    walletType: maybe(v.string()),
    approvalType: maybe(v.string()),
    signatureMode: maybe(v.string()),
  }),
);

/** Getting an account ready to trade on a venue: proving the signer, deploying the wallet, approving tokens. */
export const setupOperations = (api: PredictionsTransport) => ({
  async getAuthMessage(platform: string, address?: string): Promise<v.InferOutput<typeof AuthChallenge>> {
    // An `address` left out is undefined, which `JSON.stringify` drops, so the body then holds
    // `platform` alone.
    const body = { platform, address };
    return readAnswer(AuthChallenge, await api.request('POST', '/predictions/auth', { body }));
  },

  async verifyAuth(record: VerifyAuthRequest): Promise<unknown> {
    // No schema describes this answer, so the result stays unknown and a field of it has to be
    // checked before use.
    return readAccepted(await api.request('POST', '/predictions/auth/verify', { body: record }));
  },

  async getSetupStatus(platform: string): Promise<SetupStatus> {
    const query = { platform };
    return readAnswer(SetupStatus, await api.request('GET', predictionsPaths.setupStatus, { query }));
  },

  async prepareSetup(
    platform: string,
    address: string,
    walletType?: string,
  ): Promise<v.InferOutput<typeof PreparedSetup>> {
    const body = { platform, address, walletType };
    return readAnswer(PreparedSetup, await api.request('POST', '/predictions/setup/prepare', { body }));
  },

  async executeSetup(record: ExecuteSetupRequest): Promise<v.InferOutput<typeof MadeSetup>> {
    return readAnswer(MadeSetup, await api.request('POST', '/predictions/setup/execute', { body: record }));
  },

  async getApprovalStatus(
    platform: string,
    address: string,
    proxyAddress?: string,
    walletType?: string,
  ): Promise<ApprovalStatus> {
    const body = { platform, address, proxyAddress, walletType };
    return readAnswer(ApprovalStatus, await api.request('POST', '/predictions/approvals/status', { body }));
  },

  /** Nothing when no approval is needed; otherwise `executeApprovals` follows with the signature. */
  async prepareApprovals(
    platform: string,
    address: string,
    proxyAddress?: string,
    walletType?: string,
  ): Promise<v.InferOutput<typeof PreparedApprovals>> {
    const body = { platform, address, proxyAddress, walletType };
    // A write answered with an empty body comes back from `request` as undefined. The `nullish`
    // schema takes that as well as null, so a caller should test for both.
    const answer = await api.request('POST', '/predictions/approvals/prepare', { body });
    return readAnswer(PreparedApprovals, answer);
  },
});
