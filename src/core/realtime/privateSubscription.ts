import { getAccessToken, onUnauthorized } from '@/core/session';
import { noteOwner } from '@/core/session/owner';
import { onSignedOut } from '@/core/signOut';
import { nuvraTransport, type TransportMessage } from './NuvraTransport';

/**
 * The signed-in person's private updates: purchases, cash-outs and bridges. The server keeps one subscription for
 * the whole socket, so everybody who wants some of these updates shares it, and only the last one to leave
 * ends it.
 */

const AUTH_REQUIRED = 'PREDICTION_PURCHASE_AUTH_REQUIRED';
const SUBSCRIBED = 'PREDICTION_PURCHASE_SUBSCRIBED';

let holders = 0;
let releases: (() => void)[] = [];
let sentToken = '';
/** A token that was renewed and refused all the same will not get better by asking at once again. */
let hasRenewed = false;

async function subscribe(
  askForToken: () => Promise<string | null | undefined> = getAccessToken,
): Promise<void> {
  const owner = noteOwner();
  // Without a token nothing is sent; the next connection tries again.
  const token = await askForToken().catch(() => null);
  if (holders === 0 || !token || !owner.isCurrent()) return;
  sentToken = token;
  nuvraTransport.send({ type: 'SUBSCRIBE_PREDICTION_PURCHASES', token });
}

function receive({ type }: TransportMessage): void {
  const isRefused = type === AUTH_REQUIRED;
  if (isRefused && !hasRenewed) void subscribe(() => onUnauthorized(sentToken));
  hasRenewed = isRefused;
}

const unsubscribe = () => nuvraTransport.send({ type: 'UNSUBSCRIBE_PREDICTION_PURCHASES' });

/**
 * Keeps the private updates coming, over reconnections and renewed tokens, until the returned function is called.
 * Register for the messages themselves with `nuvraTransport.onMessage` first: the server confirms every new
 * holder with "PREDICTION_PURCHASE_SUBSCRIBED".
 */
export function holdPrivateSubscription(): () => void {
  holders += 1;
  if (holders === 1) {
    releases = [
      nuvraTransport.onMessage([AUTH_REQUIRED, SUBSCRIBED], receive),
      nuvraTransport.onConnected(() => {
        hasRenewed = false;
        void subscribe();
      }),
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

onSignedOut('private subscription', () => {
  if (holders > 0) unsubscribe();
});
