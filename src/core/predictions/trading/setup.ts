import { predictionsPaths } from '@/core/backendPaths';
import type { TypedDataRecord } from '../purchases/purchaseRecords';
import type { PredictionsTransport } from '../transport/PredictionsTransport';

/** A challenge to sign: typed data, or a plain message. */
interface AuthChallenge {
  typedData?: TypedDataRecord;
  message?: string;
}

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

export interface ApprovalStatus {
  needsApproval?: boolean;
  nextAction?: string | null;
  /** A flag, or how many of `total` are approved. */
  approved?: boolean | number;
  total?: number;
}

export interface SetupStatus extends ApprovalStatus {
  proxyAddress?: string | null;
  proxyDeployed?: boolean;
  credentialsStored?: boolean;
  tradeReady?: boolean;
}

interface PreparedSetup {
  proxyAddress?: string;
  noSetupRequired?: boolean;
  typedData?: TypedDataRecord;
  noUserSignatureRequired?: boolean;
}

export interface ExecuteSetupRequest {
  address: string;
  walletType: string;
  signature?: string;
  platform: string;
}

interface PreparedApprovals {
  typedData: TypedDataRecord;
  nonce: string;
  deadline: string;
  preparationId?: string;
  walletType?: string;
  approvalType?: string;
  signatureMode?: string;
}

/** Getting an account ready to trade on a venue: proving the signer, deploying the wallet, approving tokens. */
export const setupOperations = (api: PredictionsTransport) => ({
  getAuthMessage(platform: string, address?: string): Promise<AuthChallenge> {
    return api.request('POST', '/predictions/auth', { body: { platform, address } });
  },

  verifyAuth<Answer = unknown>(record: VerifyAuthRequest): Promise<Answer> {
    return api.request('POST', '/predictions/auth/verify', { body: record });
  },

  getSetupStatus(platform: string): Promise<SetupStatus> {
    return api.request('GET', predictionsPaths.setupStatus, { query: { platform } });
  },

  prepareSetup(platform: string, address: string, walletType?: string): Promise<PreparedSetup> {
    return api.request('POST', '/predictions/setup/prepare', { body: { platform, address, walletType } });
  },

  executeSetup(record: ExecuteSetupRequest): Promise<{ proxyAddress?: string }> {
    return api.request('POST', '/predictions/setup/execute', { body: record });
  },

  getApprovalStatus(
    platform: string,
    address: string,
    proxyAddress?: string,
    walletType?: string,
  ): Promise<ApprovalStatus> {
    const body = { platform, address, proxyAddress, walletType };
    return api.request('POST', '/predictions/approvals/status', { body });
  },

  /** Nothing when no approval is needed; otherwise `executeApprovals` follows with the signature. */
  prepareApprovals(
    platform: string,
    address: string,
    proxyAddress?: string,
    walletType?: string,
  ): Promise<PreparedApprovals | null> {
    const body = { platform, address, proxyAddress, walletType };
    return api.request('POST', '/predictions/approvals/prepare', { body });
  },
});
