import { getAccessToken } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { onSignedOut } from '@/core/signOut';
import { nuvraTransport } from './NuvraTransport';

/**
 * The signed-in person's private news: purchases, cash-outs and bridges. The server keeps one subscription for
 * the whole socket, so everybody who wants some of this news holds it together, and only the last one to leave
 * ends it.
 */

const AUTH_REQUIRED = 'PREDICTION_PURCHASE_AUTH_REQUIRED';

let holders = 0;
let releases: (() => void)[] = [];

async function subscribe(): Promise<void> {
  const owner = noteOwner();
  // Without a token nothing is sent; the next connection tries again.
  const token = await getAccessToken().catch(() => null);
  if (holders > 0 && token && owner.isCurrent()) {
    nuvraTransport.send({ type: 'SUBSCRIBE_PREDICTION_PURCHASES', token });
  }
}

const unsubscribe = () => nuvraTransport.send({ type: 'UNSUBSCRIBE_PREDICTION_PURCHASES' });

/**
 * Keeps the private news coming, over reconnections and renewed tokens, until the returned function is called.
 * Register for the messages themselves with `nuvraTransport.onMessage` first: the server confirms every new
 * holder with "PREDICTION_PURCHASE_SUBSCRIBED".
 */
export function holdPrivateSubscription(): () => void {
  holders += 1;
  if (holders === 1) {
    releases = [
      nuvraTransport.onMessage([AUTH_REQUIRED], () => void subscribe()),
      nuvraTransport.onConnected(() => void subscribe()),
    ];
  }
  void subscribe();
  let isReleased = false;
  return () => {
    if (isReleased) return;
    isReleased = true;
    holders -= 1;
    if (holders > 0) return;
    // While the socket is still there.
    unsubscribe();
    for (const release of releases) release();
  };
}

onSignedOut('private live news', () => {
  if (holders > 0) unsubscribe();
});
