import { askingPerson } from '@/core/chains/venue/agreedApprovals';
import { repeatWhileBusy } from '@/core/chains/venue/busyWallet';
import { reviewVenueLogin } from '@/core/chains/venue/loginReview';
import { reviewBatch, reviewWalletCreation, venueApprovals } from '@/core/chains/venue/walletReviews';
import type { TypedDataRecord } from '@/core/predictions/purchases/purchaseRecords';
import { readText } from '@/core/records';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner } from '@/core/session/owner';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import type { EvmAccount } from '@/core/wallet/signing/evmAccount';
import { reviewProofText } from '@/core/wallet/signing/proofText';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { getPlatformService, type PredictionPlatformService } from '../platformService';
import { signTypedDataPayload } from '../signTypedDataPayload';
import { refreshSetupQueries } from './setupQueryKeys';
import { MANAGED_WALLET_TYPE, type PolymarketWalletType } from './storedWallets';
import { waitForApprovalStatus } from './waitForApprovalStatus';

/** The single steps of setting an account up. Each stops as soon as somebody else is signed in. */

export type SetupAccount = Pick<EvmAccount, 'address' | 'signTypedData' | 'signMessage'>;

export function needPlatformService(sdk: NuvraSDK | null, platform: string): PredictionPlatformService {
  const service = getPlatformService(sdk, platform);
  if (!service) throw new Error('SDK not initialized');
  return service;
}

/** Finds the account's deposit wallet, or has it made. */
export async function deployDepositWallet(
  service: PredictionPlatformService,
  account: SetupAccount,
): Promise<{ proxyAddress: string | undefined; isNew: boolean }> {
  const { settle } = noteOwner();
  const { address } = account;
  const prepared = await settle(service.prepareSetup(address, MANAGED_WALLET_TYPE));
  if (prepared.noSetupRequired) return { proxyAddress: readText(prepared.proxyAddress), isNew: false };
  // Some wallets are made with their approvals.
  const review =
    prepared.typedData?.primaryType === 'Batch'
      ? reviewBatch<TypedDataToSign>(venueApprovals(readText(prepared.proxyAddress)))
      : reviewWalletCreation;
  const signed =
    prepared.typedData && !prepared.noUserSignatureRequired
      ? { signature: await settle(signTypedDataPayload(account, prepared.typedData, review)) }
      : {};
  const made = await settle(service.executeSetup({ address, ...signed, walletType: MANAGED_WALLET_TYPE }));
  return { proxyAddress: readText(made?.proxyAddress) ?? readText(prepared.proxyAddress), isNew: true };
}

/** Proves the signer to the platform, which then keeps trading credentials. False when it gave nothing to sign. */
export async function runPlatformAuth(
  service: PredictionPlatformService,
  account: SetupAccount,
  platform: string,
  proxyAddress?: string,
  walletType?: PolymarketWalletType,
): Promise<boolean> {
  const { settle } = noteOwner();
  const signerAddress = account.address;
  const { typedData, message } = await settle(service.getAuthMessage(signerAddress));
  if (platform === 'polymarket' && typedData) {
    const signature = await settle(signChallenge(account, typedData));
    const { timestamp, nonce } = typedData.message as Partial<Record<string, string | number>>;
    const wallet = { ...(proxyAddress && { proxyAddress }), ...(walletType && { walletType }) };
    await settle(service.verifyAuth({ signature, signerAddress, timestamp, nonce, ...wallet }));
    return true;
  }
  if (!message) return false;
  const signature = await settle(account.signMessage({ message }, reviewProofText()));
  await settle(service.verifyAuth({ signature, message, signerAddress }));
  return true;
}

/** A login names no contract: whatever else its domain holds is not signed. */
function signChallenge(account: SetupAccount, typedData: TypedDataRecord) {
  const { name, version, chainId } = typedData.domain ?? {};
  const { types: { EIP712Domain: _, ...types } = {}, primaryType = '', message = {} } = typedData;
  const domain = { name: readText(name), version: readText(version), chainId: BigInt(String(chainId)) };
  return account.signTypedData({ domain, types, primaryType, message }, reviewVenueLogin(account.address));
}

/** Signs and sends the approvals that the deposit wallet lacks. False when there was nothing to approve. */
export async function sendDepositApprovals(
  service: PredictionPlatformService,
  account: SetupAccount,
  proxyAddress: string,
): Promise<boolean> {
  const { settle } = noteOwner();
  const { address } = account;
  const prepared = await settle(service.prepareApprovals(address, proxyAddress, MANAGED_WALLET_TYPE));
  if (!prepared) return false;
  const { typedData, nonce, deadline, preparationId } = prepared;
  const isForDepositWallet =
    prepared.approvalType === 'deposit_wallet_batch' ||
    prepared.signatureMode === 'signTypedData' ||
    deadline;
  if (prepared.walletType === 'safe' && !isForDepositWallet) {
    throw new Error('Deposit wallet approval data was not returned.');
  }
  if (!typedData || !deadline) throw new Error('Deposit wallet approval data missing typedData or deadline');
  // 0 is a nonce like any other.
  if (String(nonce ?? '') === '') throw new Error(NO_APPROVAL_PAYLOAD);
  const signature = await settle(
    signTypedDataPayload(account, typedData, reviewBatch(venueApprovals(proxyAddress))),
  );
  await settle(
    service.executeApprovals({
      signature,
      address,
      proxyAddress,
      nonce: String(nonce),
      deadline: String(deadline),
      walletType: MANAGED_WALLET_TYPE,
      ...(preparationId && { preparationId }),
    }),
  );
  return true;
}

export const NO_APPROVAL_PAYLOAD = 'Polymarket approval payload is unavailable.';

/**
 * Grants what the deposit wallet has not approved yet, and lets the screens see it. What was sent before may still be on its way, too:
 * it settles once the approvals show, or else after half a minute.
 */
export async function executePolymarketDepositApprovals(
  account: SetupAccount,
  proxyAddress: string,
): Promise<void> {
  const service = needPlatformService(secureCoreService.getSDK(), 'polymarket');
  const send = () => repeatWhileBusy(() => sendDepositApprovals(service, account, proxyAddress));
  await askingPerson(() => true, send);
  const { address } = account;
  await waitForApprovalStatus({ service, address, proxyAddress, walletType: MANAGED_WALLET_TYPE });
  void refreshSetupQueries();
}
