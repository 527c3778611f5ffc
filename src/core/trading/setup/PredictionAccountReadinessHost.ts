import { useEffect } from 'react';
import { useAuth } from '@/core/auth/AuthProvider';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { useSession } from '@/core/session';
import { useMPCStore } from '@/core/wallet/mpcStore';
import { forgetReadiness, runReadinessPass } from './readinessPass';

/** Starts a pass whenever person, session or wallet change. Nothing tries again on a timer. */
export function PredictionAccountReadinessHost(): null {
  const { sdk } = useNuvraSDK();
  const { user } = useAuth();
  const { state } = useSession();
  const walletId = useMPCStore(({ wallets }) => wallets.evm?.walletId);
  const userId = user ? String(user.id) : '';
  const sessionId = state.status === 'signed_in' ? state.sid : null;
  const isMPC = user?.isMPC === true;
  const ownerAddress = (isMPC && user?.bnbWallet) || undefined;

  useEffect(() => {
    if (!userId || !sdk) forgetReadiness();
    else if (!isMPC || walletId) void runReadinessPass({ sdk, userId, sessionId, ownerAddress });
  }, [sdk, userId, sessionId, isMPC, walletId, ownerAddress]);
  return null;
}
