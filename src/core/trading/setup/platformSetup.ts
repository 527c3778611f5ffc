import { delay } from '@/core/chains/delay';
import { bnbService } from '@/core/chains/evm/BnbService';
import { reviewBatch, venueApprovals } from '@/core/chains/venue/walletReviews';
import { HEARD_WITHIN_MS } from '@/core/query/OwnedQueryClient';
import type { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { noteOwner } from '@/core/session/owner';
import { translate } from '@/core/translate';
import type { TypedDataToSign } from '@/core/wallet/signing/signWithMPC';
import { getPlatformConfig } from '../platformConfig';
import { signTypedDataPayload } from '../signTypedDataPayload';
import { InsufficientGasError, STILL_CONFIRMING } from './enableErrors';
import { type ManagedSetup, managedSetupOf, runManagedSetup } from './managedSetup';
import { areApprovalsMissing, type SetupStepId } from './setupState';
import { runPlatformAuth } from './setupSteps';
import { MANAGED_WALLET_TYPE } from './storedWallets';
import { waitForApprovalStatus } from './waitForApprovalStatus';

/** 0.001 BNB */
const LEAST_GAS_WEI = 10n ** 15n;

type OnStep = (stepId: SetupStepId) => void;

/** Settles once the platform says that the account can trade. `onStep` hears how far it has come. */
export function setUpPlatform(
  platform: string,
  sdk: NuvraSDK,
  ownerAddress: string,
  onStep: OnStep,
): Promise<void> {
  const setup = managedSetupOf(sdk, ownerAddress, platform);
  return platform === 'polymarket' ? setUpPolymarket(setup, onStep) : setUpOwnWallet(platform, setup, onStep);
}

async function setUpPolymarket(setup: ManagedSetup, onStep: OnStep): Promise<void> {
  const { settle } = noteOwner();
  const { service, ownerAddress: address } = setup;
  const { proxyAddress, isConfirmed } = await settle(runManagedSetup(setup, { onStep }));
  onStep('approvals');
  if (!isConfirmed)
    await waitForApprovalStatus({ service, address, proxyAddress, walletType: MANAGED_WALLET_TYPE });
  const isReady = async () => {
    const status = await settle(service.getSetupStatus());
    return status.tradeReady === true && !areApprovalsMissing(status);
  };
  if (await isReady()) return;
  // The answer may come from a copy that has not heard of the last step.
  await settle(delay(HEARD_WITHIN_MS));
  if (!(await isReady())) throw new Error(STILL_CONFIRMING);
}

/** Elsewhere the person's own wallet trades: there is none to make. */
async function setUpOwnWallet(platform: string, setup: ManagedSetup, onStep: OnStep): Promise<void> {
  const { settle } = noteOwner();
  const { service, ownerAddress: address } = setup;
  const account = await settle(setup.getAccount());
  onStep('auth');
  await runPlatformAuth(service, account, platform);
  onStep('approvals');
  const prepared = await settle(service.prepareApprovals(address));
  if (prepared) {
    const paysGas = getPlatformConfig(platform).appChain === 'bsc';
    if (paysGas && (await settle(bnbService.getProvider().getBalance(address))) < LEAST_GAS_WEI) {
      throw new InsufficientGasError(platform);
    }
    // Only the venue's contracts are known. Nothing else may be let at the person's own money.
    const review = reviewBatch<TypedDataToSign>(venueApprovals(undefined));
    const signature = await settle(signTypedDataPayload(account, prepared.typedData, review));
    const [nonce, deadline] = [String(prepared.nonce), String(prepared.deadline)];
    await settle(service.executeApprovals({ signature, address, nonce, deadline }));
  }
  if (areApprovalsMissing(await waitForApprovalStatus({ service, address }))) {
    throw new Error(
      translate('tradingSetup.error.confirming', 'Approvals are still confirming. Please try again.'),
    );
  }
}
