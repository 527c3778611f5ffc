// Reaches the wallet and the device's keys: load it with `import()`, when something is signed.

import { useAuthStore } from '@/core/auth/authStore';
import { reviewVenueLogin } from '@/core/chains/venue/loginReview';
import { getPredictionsClient } from '@/core/predictions/predictionsClient';
import { readText } from '@/core/records';
import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { ensureLinkedPredictionAccountsReady } from '@/core/trading/linked/linkedAccountReadiness';
import type { LinkedTypedData } from '@/core/trading/linked/linkedAccountRecords';
import { openLinkedPredictionAccountRecovery } from '@/core/trading/linked/linkedAccountRecovery';
import { createLinkedPredictionAccountsApi } from '@/core/trading/linked/linkedPredictionAccountsApi';
import { refreshLinkedAccounts } from '@/core/trading/linked/loadLinkedAccounts';
import {
  linkedPredictionAccountSigner,
  markSignerUnavailable,
} from '@/core/trading/linked/signer/linkedPredictionAccountSigner';
import { signTypedDataPayload } from '@/core/trading/signTypedDataPayload';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import type { EvmAccount } from '@/core/wallet/signing/evmAccount';
import { reviewProofText } from '@/core/wallet/signing/proofText';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { t } from '@/ui/language';
import type { ComboAccount } from './comboAccount';
import type { ComboExecution, ComboQuote } from './comboExecution';
import { createComboKey } from './comboRfq';
import { type ComboTerms, reviewComboQuote } from './quoteCheck';

export type ComboSigner =
  | { kind: 'managed'; account: EvmAccount }
  | { kind: 'linked'; accountId: string; userId: string; signerAddress: string };

/** Whether it signs for this account. */
export const isSignerOf = (signer: ComboSigner, { linkedAccountId, signerAddress }: ComboAccount): boolean =>
  signer.kind === 'managed'
    ? linkedAccountId === null && sameEvmAddress(signer.account.address, signerAddress)
    : signer.accountId === linkedAccountId && sameEvmAddress(signer.signerAddress, signerAddress);

/** Whoever signs for the account, ready to do so. Its errors are written for people. */
export async function resolveComboSigner(account: ComboAccount): Promise<ComboSigner> {
  if (!account.signerAddress) throw new Error(t('combo.signer.missing', 'Missing Polymarket signer.'));
  if (account.linkedAccountId) return resolveLinkedSigner(account, account.linkedAccountId);
  const signer = await secureCoreService.getEvmAccountForSigning(
    { reason: 'transaction' },
    account.signerAddress,
  );
  if (!sameEvmAddress(signer.address, account.signerAddress)) {
    throw new Error(t('combo.signer.other', 'Polymarket signer does not match your active EVM wallet.'));
  }
  return { kind: 'managed', account: signer };
}

async function resolveLinkedSigner(
  { signerAddress, makerAddress, signatureType }: ComboAccount,
  accountId: string,
): Promise<ComboSigner> {
  const { settle } = noteOwner();
  const { user } = useAuthStore.getState();
  if (!user) throw new Error(t('combo.signer.signedOut', 'Sign in again to use this linked wallet.'));
  const userId = String(user.id);
  const api = createLinkedPredictionAccountsApi(getAccessToken);
  const linked = (await settle(refreshLinkedAccounts(userId, api))).find(
    (one) => one.accountId === accountId,
  );
  const isSame =
    sameEvmAddress(linked?.signerAddress, signerAddress) &&
    sameEvmAddress(linked?.funderAddress, makerAddress) &&
    linked?.signatureType === signatureType;
  if (!linked || !isSame) {
    throw new Error(
      t('combo.signer.changed', 'The selected linked wallet changed. Re-open the Combo and try again.'),
    );
  }
  if (!(await settle(linkedPredictionAccountSigner.isAvailable(userId, signerAddress)))) {
    markSignerUnavailable(userId, signerAddress);
    openLinkedPredictionAccountRecovery(accountId);
    throw new Error(
      t('combo.signer.reimport', 'Re-import this linked wallet on this device to place the Combo.'),
    );
  }
  await settle(
    ensureLinkedPredictionAccountsReady({
      userId,
      accounts: [linked],
      api,
      createIdempotencyKey: createComboKey,
    }),
  );
  return { kind: 'linked', accountId, userId, signerAddress };
}

/** Signs a quote, if it holds what was on screen. */
export function signComboQuote(
  signer: ComboSigner,
  { typedData, legs }: Pick<ComboQuote, 'typedData'> & Pick<ComboExecution, 'legs'>,
  account: ComboAccount,
  terms: ComboTerms,
): Promise<string> {
  if (signer.kind === 'managed') {
    const review = reviewComboQuote<TypedDataToSign>(legs, account, terms);
    return signTypedDataPayload(signer.account, typedData, review);
  }
  const { userId, signerAddress } = signer;
  return linkedPredictionAccountSigner.signTypedData({
    userId,
    signerAddress,
    typedData: typedData as LinkedTypedData,
    reason: 'order_signature',
    review: reviewComboQuote(legs, account, terms),
  });
}

/** Proves the managed wallet to Polymarket again, after the backend has lost its credentials. */
export async function ensurePolymarketComboAuth({
  account,
  proxyAddress,
  walletType = 'deposit',
}: {
  account: Pick<EvmAccount, 'address' | 'signMessage' | 'signTypedData'>;
  proxyAddress: string;
  walletType?: string;
}): Promise<void> {
  const { settle } = noteOwner();
  const client = getPredictionsClient();
  const platform = 'polymarket';
  const signerAddress = account.address;
  const { typedData, message } = await settle(client.getAuthMessage(platform, signerAddress));
  const shared = { platform, signerAddress, proxyAddress, walletType };
  if (typedData) {
    const { domain = {}, primaryType = '', message: login = {} } = typedData;
    const { EIP712Domain: _, ...types } = typedData.types ?? {};
    // A login names no contract: whatever else its domain holds is not signed.
    const signedDomain = {
      name: readText(domain.name),
      version: readText(domain.version),
      chainId: BigInt(String(domain.chainId)),
    };
    const signature = await settle(
      account.signTypedData(
        { domain: signedDomain, types, primaryType, message: login },
        reviewVenueLogin(signerAddress),
      ),
    );
    const [timestamp, nonce] = [login.timestamp, login.nonce].map((value) =>
      value === undefined || value === null ? undefined : String(value),
    );
    await settle(client.verifyAuth({ ...shared, signature, timestamp, nonce }));
    return;
  }
  if (!message) throw new Error('Polymarket auth challenge was empty.');
  const signature = await settle(account.signMessage({ message }, reviewProofText()));
  await settle(client.verifyAuth({ ...shared, signature, message }));
}
