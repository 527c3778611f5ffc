import { isNativeGasToken, type TokenIdentity } from '@/core/chains/nativeTokens';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { getSessionState } from '@/core/session';
import { useMPCStore } from '../mpcStore';
import {
  type EvmAccount,
  getActiveEvmAccount,
  SEED_PHRASE_UNSUPPORTED_MESSAGE,
  type SignerContext,
} from '../signing/evmAccount';
import { getCurrentWalletType, type WalletType } from '../walletType';
import { getEvmService } from './evmServices';
import { getHeldSdk, holdSdk } from './heldSdk';
import { MPCPinRequiredError, resolveSecurityError } from './securityErrors';

export const NO_SDK = 'SDK not initialized';

/** What all services that sign or send for the person share. */
class SecureCoreService {
  readonly initialize = holdSdk;

  readonly getSDK = getHeldSdk;

  /** For work that fails without it. */
  needSDK(): NuvraSDK {
    const sdk = this.getSDK();
    if (!sdk) throw new Error(NO_SDK);
    return sdk;
  }

  isInitialized(): boolean {
    return this.getSDK() !== null;
  }

  /** Recovery phrases are served no longer. */
  async getUnlockedMnemonic(_context?: SignerContext): Promise<string> {
    throw new Error(SEED_PHRASE_UNSUPPORTED_MESSAGE);
  }

  readonly getEvmService = getEvmService;

  /** What a token's record says of itself counts more than its address. */
  isNativeEvmToken(token: TokenIdentity): boolean {
    return typeof token.is_native === 'boolean' ? token.is_native : isNativeGasToken(token);
  }

  async isWalletAccessible(): Promise<boolean> {
    if (!this.isInitialized() || getCurrentWalletType() !== 'mpc') return false;
    return useMPCStore.getState().wallets.evm !== null && isSignedIn();
  }

  async getEvmAccountForSigning(context: SignerContext, expectedAddress?: string): Promise<EvmAccount> {
    if (getCurrentWalletType() === 'none') throw new Error('No wallet available');
    const sdk = this.needSDK();
    try {
      return await getActiveEvmAccount({ sdk, context, expectedAddress });
    } catch (error) {
      const message = resolveSecurityError(error);
      // An error that says it in these words already stays what it is: callers end the session for some of them.
      throw error instanceof Error && error.message === message
        ? error
        : new Error(message, { cause: error });
    }
  }

  readonly resolveSecurityError = resolveSecurityError;

  isMPCPinRequiredError(error: unknown): boolean {
    return error instanceof MPCPinRequiredError;
  }

  /** Nothing is kept here that could be cleared. */
  clearCache(): void {}

  /** Wallets on the service have no lock of their own: a living session opens them. */
  isMPCWalletUnlocked(): boolean {
    return getCurrentWalletType() !== 'mpc' || isSignedIn();
  }

  getWalletType(): WalletType {
    return getCurrentWalletType();
  }
}

const isSignedIn = () => getSessionState().status === 'signed_in';

export const secureCoreService = new SecureCoreService();
