import { tokenBySymbol } from '@sandbox/chains/tokens.ts';
import { NuvraSDK } from '@/core/sdk/NuvraSDK';
import { secureStorage } from '@/core/sdk/secureStorage';
import { getAccessToken, onUnauthorized, signOut } from '@/core/session';
import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox';
import { useMPCStore } from '../mpcStore';
import { signInAs } from '../signedIn.fixture';
import { syncManagedWallets } from '../syncManagedWallets';
import { secureCoreService } from './secureCoreService';
import { secureRelayService } from './secureRelayService';
import { secureTransferService as service } from './secureTransferService';

// The bundles carry this package in place of Node's own module, whose bytes are foreign to a browser's.
jest.mock('buffer', () => jest.requireActual('buffer/'));

const FRIEND = '0x1111111111111111111111111111111111111111';

let sandbox: ConnectedSandbox;

const signIn = async (email: string) => {
  await signInAs(sandbox, email);
  await syncManagedWallets(email);
};

beforeEach(async () => {
  sandbox = connectSandbox();
  await signIn('ada@example.com');
  const auth = { getAccessToken, onUnauthorized };
  secureCoreService.initialize(new NuvraSDK({ baseUrl: 'http://localhost:8787/api', auth }, secureStorage));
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
    const asked = `${input instanceof Request ? input.url : input} ${init?.body}`;
    if (hasChanged) askedSince.push(asked);
    const answer = await send(input, init);
    if (!hasChanged && request.test(asked)) {
      await signOut();
      await signIn('ben@example.com');
      hasChanged = true;
    }
    return answer;
  };
  return askedSince;
}

const dollars = (chain: 'base' | 'polygon') =>
  tokenBySymbol(chain, chain === 'base' ? 'USDC' : 'USDC.e').asset;
const approve = `0x095ea7b3${FRIEND.slice(2).padStart(64, '0')}${'1'.padStart(64, '0')}`;

test.each<[string, RegExp, () => Promise<{ success: boolean }>]>([
  [
    'a step of a bridge',
    /eth_getBalance/,
    () => secureRelayService.executeRelayStep({ data: { to: dollars('polygon'), data: approve } }, 137),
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
      sandbox.faults.add({ kind: 'error', path: /intents$/, status: 422, times: Number.POSITIVE_INFINITY });
      const approval = { to: dollars('base'), data: approve };
      return service.executeEvmProviderApproval('base', [approval, approval]);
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
        senderAddress: useMPCStore.getState().wallets.evm?.address ?? '',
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
        senderAddress: useMPCStore.getState().wallets.solana?.address ?? '',
        recipientAddress: 'US517G5965aydkZ46HS38QLi7UQiSojurfbQfKCELFx',
      }),
  ],
])('%s that one person began does not go on in the name of the next', async (_, request, begin) => {
  const askedSince = changePersonDuring(request);
  expect(await begin()).toMatchObject({ success: false });
  expect(askedSince.filter((asked) => /sign|intents|operations|eth_/.test(asked))).toEqual([]);
});
