import { getSessionState, signOut } from '@/core/session';
import { MPCWalletConnector } from './MPCWalletConnector';
import { useMPCStore } from './mpcStore';

/** Ends the app's session because the wallet service no longer accepts it. */
export function expireMPCSession(): void {
  MPCWalletConnector.getInstance().resetSession();
  useMPCStore.getState().actions.reset();
  if (getSessionState().status === 'signed_in') void signOut('session_revoked');
}
