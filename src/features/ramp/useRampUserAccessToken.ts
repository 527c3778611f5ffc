import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { t } from '@/ui/language';
import type {} from './auth/rampAuthOtpPayload';
import type { RampSdk } from './catalog/providerCatalog';
import { getRampProviderLabel } from './catalog/rampMethods';
import { useRampStore } from './catalog/rampStore';
import type { RampProviderId } from './catalog/rampTypes';

const WITHOUT_TOKEN: readonly RampProviderId[] = ['moonpay', 'mercuryo'];

/** Gives the token that proves the person to a provider, after a code sent to them when that is needed. */
export function useRampUserAccessToken(): (provider?: RampProviderId) => Promise<string> {
  const { sdk } = useNuvraSDK();
  return (provider = 'transak') => getUserAccessToken(sdk, provider);
}

async function getUserAccessToken(sdk: RampSdk | null, provider: RampProviderId): Promise<string> {
  if (WITHOUT_TOKEN.includes(provider)) return '';
  const known = useRampStore.getState().userAccessToken;
  if (known) return known;
  if (!sdk) throw new Error(t('ramp.auth.unavailable', 'Ramp service is unavailable'));
  // One person's token must never pay in the next one's checkout.
  const owner = noteOwner();
  const { userAccessToken } = await owner.settle(sdk.ramp.onboard(provider));
  if (userAccessToken) return keep(userAccessToken);
  const { stateToken } = await owner.settle(sdk.ramp.sendOtp(provider));
  if (!stateToken) {
    throw new Error(t('ramp.auth.noState', 'Ramp provider did not return an OTP state token'));
  }
  return await askForCode(sdk, provider, stateToken, owner);
}

function keep(token: string): string {
  useRampStore.getState().setUserAccessToken(token);
  return token;
}

/** Ends when a code was right, or when the sheet is gone. A wrong code leaves it open. */
function askForCode(
  { ramp }: RampSdk,
  provider: RampProviderId,
  stateToken: string,
  owner: WorkOwner,
): Promise<string> {
  return new Promise((resolve, reject) => {
    const cancel = () => reject(new Error(t('ramp.auth.cancelled', 'Ramp verification was cancelled')));
    presentSheet(SHEET_IDS.RAMP_AUTH_OTP, {
      stateToken,
      providerName: getRampProviderLabel(provider),
      async onVerify(otp) {
        const { accessToken } = await owner.settle(ramp.verifyOtp({ provider, otp, stateToken }));
        resolve(keep(accessToken));
      },
      onCancel: cancel,
      onSheetDidDismiss: cancel,
    }).catch(reject);
  });
}
