/*
 * Checks that a payment, approval or bridge step begun by one signed-in person stops once another
 * signs in. A wrapper around fetch swaps Ada for Ben when a chosen request has been answered, then
 * lists what is asked for afterwards; the begun action must report failure, and the list must hold
 * no signing, sending or node request. The last test swaps them beforehand and compares Ben's
 * balances instead.
 */
import { balanceOf } from '@sandbox/world/chains/ledger.ts';
import { tokenBySymbol } from '@sandbox/world/chains/tokens.ts';
import { anything } from '@test/anything';
import { signOut } from '@/core/session';
import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox';
import { signInWithWallets } from '../signedIn.fixture';
import { secureCoreService } from './secureCoreService';
import { secureRelayService } from './secureRelayService';
import { secureTransferService as service } from './secureTransferService';

const FRIEND = '0x1111111111111111111111111111111111111111';

let sandbox: ConnectedSandbox;
let ada: Awaited<ReturnType<typeof signInWithWallets>>;

beforeEach(async () => {
  sandbox = connectSandbox();
  ada = await signInWithWallets(sandbox);
  secureCoreService.initialize(ada.sdk);
});
afterEach(async () => {
  await signOut();
  sandbox.disconnect();
});

/** Ada leaves and Ben signs in while such a request is under way. Gives what is asked for from then on. */
function changePersonDuring(request: RegExp): string[] {
  const send = globalThis.fetch;
  let hasChanged = false;
  const askedSince: string[] = [];
  globalThis.fetch = async (input, init) => {
    // Address and body together, because node requests name their method, such as eth_call, in the
    // body.
    const asked = `${input instanceof Request ? input.url : input} ${init?.body}`;
    if (hasChanged) askedSince.push(asked);
    const answer = await send(input, init);
    // The answer is here but its caller has not seen it yet, so the caller resumes with Ben signed
    // in.
    if (!hasChanged && request.test(asked)) {
      await signOut();
      await signInWithWallets(sandbox, 'ben@example.com');
      // Raised last, so that what leaving and signing in ask for does not land in the list.
      hasChanged = true;
    }
    return answer;
  };
  return askedSince;
}

const dollars = (chain: 'base' | 'polygon') =>
  tokenBySymbol(chain, chain === 'base' ? 'USDC' : 'USDC.e').asset;
const approve = `0x095ea7b3${FRIEND.slice(2).padStart(64, '0')}${'1'.padStart(64, '0')}`;

// Each row gives the request whose answer brings the change. The actions are functions because the
// table is built before beforeEach has set the sandbox and Ada.
test.each<[string, RegExp, () => Promise<{ success: boolean }>]>([
  [
    'a step of a bridge',
    /eth_getBalance/,
    async () => {
      const step = await anything.pass({ data: { to: dollars('polygon'), data: approve } });
      return secureRelayService.executeRelayStep(step, 137);
    },
  ],
  [
    'an approval',
    /eth_call/,
    () => service.executeEvmTokenApproval({ chainID: 'base', address: dollars('base') }, 1, FRIEND),
  ],
  [
    'the second of two approvals',
    /eth_getTransactionReceipt/,
    () => {
      // Refused without end, so the change waits for the receipt of the first approval, with the
      // second still to come.
      sandbox.faults.add({ kind: 'error', path: /intents$/, status: 422, times: Number.POSITIVE_INFINITY });
      const approval = { to: dollars('base'), data: approve };
      return service.executeEvmProviderApproval('base', [approval, approval], {
        token: dollars('base'),
        amountRaw: 1n,
      });
    },
  ],
  [
    'a sponsored transfer',
    /intents/,
    () => {
      sandbox.faults.add({ kind: 'error', path: /intents$/, status: 503 });
      return service.executeSecureTransfer({
        token: { chainID: 'base', address: dollars('base'), decimals: 6 },
        amount: '1',
        senderAddress: ada.evm,
        recipientAddress: FRIEND,
      });
    },
  ],
  [
    'a transfer on Solana',
    /submissions/,
    () =>
      service.executeSecureTransfer({
        token: { chainID: 'solana', address: '', is_native: true, decimals: 9 },
        amount: '0.1',
        senderAddress: ada.solana,
        recipientAddress: 'US517G5965aydkZ46HS38QLi7UQiSojurfbQfKCELFx',
      }),
  ],
])('%s that one person began does not go on in the name of the next', async (_, request, begin) => {
  const askedSince = changePersonDuring(request);
  expect(await begin()).toMatchObject({ success: false });
  // Other requests may go on, such as those that load Ben's own data; these words mark what would
  // sign, send or ask a node.
  expect(askedSince.filter((asked) => /sign|intents|operations|eth_/.test(asked))).toEqual([]);
});

test('what one person was about to send does not leave the wallet of the next', async () => {
  await signOut();
  const ben = await signInWithWallets(sandbox, 'ben@example.com');
  for (const chain of ['base', 'polygon', 'arbitrum'] as const) {
    const before = balanceOf(sandbox, chain, ben.evm);
    // Ada is still named as the sender although Ben's session is the open one.
    const transfer = {
      token: { chainID: chain, address: '', is_native: true, decimals: 18 },
      amount: '0.001',
      senderAddress: ada.evm,
      recipientAddress: FRIEND,
    };
    expect(await service.executeSecureTransfer(transfer)).toMatchObject({ success: false, broadcast: false });
    expect(balanceOf(sandbox, chain, ben.evm)).toBe(before);
  }
});
