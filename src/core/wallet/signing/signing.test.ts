/*
 * Signs with the sandbox's wallets and checks the results by other means: viem recovers or
 * verifies the EVM signatures, Node's crypto the Solana ones, and published values stand for the
 * hash and the checksums. A person with wallets signs in before each test, and the addresses from
 * that sign-in are what the checks compare with. Prepared transactions start from one valid
 * example, in which a test changes single fields. The last tests turn to the session: a refused
 * token, and an account that outlives its owner's sign-out.
 */
import { createPublicKey, verify } from 'node:crypto';
import { base58, base64 } from '@scure/base';
import { anything } from '@test/anything';
import { type Hex, parseTransaction, recoverAddress, verifyMessage, verifyTypedData } from 'viem';
import { useAuthStore } from '@/core/auth/authStore';
import { getSessionState, signOut } from '@/core/session';
import { OwnerChangedError } from '@/core/session/owner';
import { type ConnectedSandbox, connectSandbox } from '../../../../jest/sandbox';
import { useMPCStore } from '../mpcStore';
import { signInWithWallets } from '../signedIn.fixture';
import {
  signEVMTransactionWithMPC,
  signSolanaMessageWithMPC,
  signSolanaTransactionWithMPC,
} from './chainSigning';
import { getActiveEvmAccount } from './evmAccount';
import { base64ToHex } from './evmSignature';
import { buildPreparedEvmRequest, type PreparedEvmTransaction } from './preparedEvmRequest';
import { signPreparedEvmTransaction } from './signPreparedEvmTransaction';
import { signHashWithMPC, signSafeTxHashWithMPC, signTypedDataWithMPC } from './signWithMPC';

let sandbox: ConnectedSandbox;
let evm: Hex;
let solana: string;

beforeEach(async () => {
  sandbox = connectSandbox();
  ({ evm, solana } = await signInWithWallets(sandbox));
});
afterEach(async () => {
  await signOut();
  sandbox.disconnect();
});

/**
 * Upper bound for s. For any signature with s there is a second valid one with the curve's order
 * minus s, so accepting only the lower half leaves one form.
 */
const HALF_ORDER = 0x7fffffffffffffffffffffffffffffff5d576e7357a4501ddfe92f46681b20a0n;
const expectCanonical = (signature: string) => {
  // 65 bytes in hex: after 0x come 64 characters of r, 64 of s and two of v, where 1b and 1c are
  // 27 and 28. The slice from 66 to 130 is therefore s.
  expect(signature).toMatch(/^0x[\da-f]{128}(1b|1c)$/);
  expect(BigInt(`0x${signature.slice(66, 130)}`) <= HALF_ORDER).toBe(true);
};

const domain = {
  name: 'Ether Mail',
  version: '1',
  chainId: 137,
  verifyingContract: `0x${'cc'.repeat(20)}`,
} as const;
const types = {
  Person: [
    { name: 'name', type: 'string' },
    { name: 'wallets', type: 'address[]' },
  ],
  Mail: [
    { name: 'from', type: 'Person' },
    { name: 'to', type: 'Person[]' },
    { name: 'amount', type: 'uint256' },
  ],
} as const;
/**
 * 2^200 is far beyond what a JavaScript number holds exactly, and Bob's list is empty. Both have
 * to survive the encoding.
 */
const message = {
  from: { name: 'Cow', wallets: [`0x${'cd'.repeat(20)}`] },
  to: [{ name: 'Bob', wallets: [] }],
  amount: 2n ** 200n,
} as const;

// The service sends a high s about every second time: several signatures show both.
test('hashes, messages and typed data are signed by the wallet, in the form that chains accept', async () => {
  // Asked for in lower case, while evm carries its checksum: the lookup can't depend on the case
  // of the letters.
  const account = await getActiveEvmAccount({ expectedAddress: evm.toLowerCase() });
  for (let turn = 0; turn < 6; turn += 1) {
    // The turn number padded to 32 bytes, so that each turn signs another digest: turn 3 gives 63
    // zeros and a 3.
    const hash: Hex = `0x${String(turn).padStart(64, '0')}`;
    const ofHash = await signHashWithMPC(hash, anything);
    expect(await recoverAddress({ hash, signature: ofHash })).toBe(evm);
    const ofSafeHash = await signSafeTxHashWithMPC(hash, anything);
    expect(await verifyMessage({ address: evm, message: { raw: hash }, signature: ofSafeHash })).toBe(true);
    const ofMessage = await account.signMessage({ message: `Grüezi ${turn}` }, anything);
    expect(await verifyMessage({ address: evm, message: `Grüezi ${turn}`, signature: ofMessage })).toBe(true);
    const typed = { domain, types, primaryType: 'Mail', message } as const;
    const ofTyped = await account.signTypedData(typed, anything);
    expect(await verifyTypedData({ address: evm, ...typed, signature: ofTyped })).toBe(true);
    // The primary type is wrong here, yet the signature must verify for Mail, because the root is
    // taken from the types.
    const ofRoot = await signTypedDataWithMPC({ ...typed, primaryType: 'Person' }, anything);
    expect(await verifyTypedData({ address: evm, ...typed, signature: ofRoot })).toBe(true);
    for (const signature of [ofHash, ofSafeHash, ofMessage, ofTyped, ofRoot]) expectCanonical(signature);
  }
  // Nothing refers to Other, so Mail is no longer the only root. The error names both in the order
  // of their keys.
  const twoRoots = { ...types, Other: [{ name: 'x', type: 'uint8' }] };
  await expect(signTypedDataWithMPC({ domain, types: twoRoots, message }, anything)).rejects.toThrow(
    'Mail, Other',
  );
});

test('typed data has the published hash, and addresses their published checksums', async () => {
  const person = (name: string, wallet: string) => ({ name, wallet: `0x${wallet}` });
  // Requests still go through; the spy records them, as the digest is read from what was sent.
  const asked = jest.spyOn(globalThis, 'fetch');
  // EIP712Domain names just one of the four fields that the domain has. The published hash comes
  // out only if this entry is dropped and the domain's type follows from the domain itself.
  await signTypedDataWithMPC(
    {
      domain: { ...domain, chainId: 1, verifyingContract: '0xCcCCccccCCCCcCCCCCCcCcCccCcCCCcCcccccccC' },
      types: {
        EIP712Domain: [{ name: 'name', type: 'string' }],
        Person: [
          { name: 'name', type: 'string' },
          { name: 'wallet', type: 'address' },
        ],
        Mail: [
          { name: 'from', type: 'Person' },
          { name: 'to', type: 'Person' },
          { name: 'contents', type: 'string' },
        ],
      },
      message: {
        from: person('Cow', 'CD2a3d9F938E13CD947Ec05AbC7FE734Df8DD826'),
        to: person('Bob', 'bBbBBBBbbBBBbbbBbbBbbbbBBbBbbbbBbBbbBBbB'),
        contents: 'Hello, Bob!',
      },
    },
    anything,
  );
  // The signing is the last request, and its body holds the digest in base64.
  const { messageHash } = JSON.parse(String(asked.mock.lastCall?.[1]?.body));
  asked.mockRestore();
  expect(base64ToHex(messageHash)).toBe('0xbe609aee343fb3c4b28e1df9e632fca64fcfaede20f02e86244efddf30957bd2');

  for (const address of [
    '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed',
    '0xfB6916095ca1df60bB79Ce92cE3Ea74c37c5d359',
    '0xdbF03B407c01E7cD3CBea99509d93f8DDDC8C6FB',
    '0xD1220A0cf47c7B9Be7A2E6BA89F429762e7b9aDb',
  ]) {
    // Lower case carries no checksum, so such an address is accepted and comes back with one.
    expect(buildPreparedEvmRequest({ ...prepared(), to: address.toLowerCase() }).to).toBe(address);
    // In mixed case the checksum has to be right. The first address ends in 1BeAed; with 1beAed at
    // its end it is refused.
    const mistyped = address.replace('B', 'b');
    expect(() => buildPreparedEvmRequest({ ...prepared(), to: mistyped })).toThrow('invalid identity');
  }
});

test('Solana messages and transactions are signed whole', async () => {
  // Node wants the key as an SPKI structure in DER, so a fixed header goes before the address,
  // whose 32 bytes are the public key itself.
  const der = Buffer.concat([Buffer.from('302a300506032b6570032100', 'hex'), base58.decode(solana)]);
  const key = createPublicKey({ key: der, format: 'der', type: 'spki' });
  const ofMessage = base64.decode(await signSolanaMessageWithMPC('Hello', anything));
  // No digest algorithm is named, as Ed25519 does its own hashing and takes the message whole.
  expect(verify(null, Buffer.from('Hello'), key, ofMessage)).toBe(true);

  // A transfer of 5 lamports, as a serialised transaction message.
  const key32 = [...base58.decode(solana)];
  const message = Uint8Array.from([
    1,
    0,
    1,
    2,
    ...key32,
    ...Array(32).fill(0),
    ...key32,
    1,
    1,
    2,
    0,
    0,
    12,
    2,
    0,
    0,
    0,
    5,
    0,
    0,
    0,
    0,
    0,
    0,
    0,
  ]);
  // The message goes in without signature slots and a bare signature comes back, so the two can be
  // verified against each other directly.
  const ofTransaction = base64.decode(await signSolanaTransactionWithMPC(message, anything));
  expect(verify(null, message, key, ofTransaction)).toBe(true);
});

/**
 * A function and not a constant, because evm has no value until beforeEach has run. The nonce is
 * 2^53 - 1, the largest one that is accepted.
 */
const prepared = (): PreparedEvmTransaction => ({
  chainId: 56,
  from: evm,
  to: `0x${'ab'.repeat(20)}`,
  data: '0x',
  value: '0',
  nonce: '9007199254740991',
  gasLimit: '21000',
  maxFeePerGas: '5000000000',
  maxPriorityFeePerGas: '0',
});
/**
 * The changes are spread last, so a field given as undefined or null replaces the valid one and
 * doesn't fall back to it.
 */
const signPrepared = (changes: object = {}) =>
  signPreparedEvmTransaction({
    transaction: { ...prepared(), ...changes },
    expectedSigner: evm.toLowerCase(),
    expectedChainId: 56,
    review: anything,
  });

test('a prepared transaction is signed exactly as it was checked', async () => {
  const capped = await signPrepared();
  expect(parseTransaction(capped.rawSignedTransaction)).toMatchObject({
    chainId: 56,
    nonce: 9007199254740991,
    type: 'eip1559',
  });
  // A legacy transaction has one gas price and may carry neither of the two EIP-1559 fees, so both
  // are taken out of the example.
  const fees = { type: 'legacy', gasPrice: '7', maxFeePerGas: undefined, maxPriorityFeePerGas: undefined };
  const legacy = await signPrepared(fees);
  expect(parseTransaction(legacy.rawSignedTransaction)).toMatchObject({
    chainId: 56,
    gasPrice: 7n,
    type: 'legacy',
  });
  // The wallet client's own encoding gives the same transaction.
  const { hash } = await signEVMTransactionWithMPC(
    { ...prepared(), to: prepared().to, chainId: 56 },
    anything,
  );
  // The hash of a transaction covers its signature, too. It is equal only if both ways encode the
  // same fields and the wallet signs the same digest alike.
  expect(hash).toBe(capped.transactionHash);
  const account = await getActiveEvmAccount();
  await expect(account.signTransaction(capped.rawSignedTransaction, anything)).rejects.toThrow(
    'already-signed',
  );
});

// Each row changes the valid example in a way that must be refused. Numbers have to be plain
// decimal text, so 0x10, 01 and 1.5 fail, and so does a chain id of the right value that is a
// string. The nonce ending in 992 is 2^53, one too many. A gasPrice of null counts as given,
// unlike undefined. The last row still has the example's priority fee, which doesn't go with the
// legacy type.
test.each<[object, string]>([
  [{ from: `0x${'ab'.repeat(20)}` }, 'signer does not match the operation'],
  [{ chainId: '56' }, 'chain does not match the operation'],
  [{ data: '0xabc' }, 'invalid identity or calldata'],
  [{ to: '0x12' }, 'invalid identity or calldata'],
  [{ value: '0x10' }, 'value is not an exact unsigned integer'],
  [{ value: '01' }, 'value is not an exact unsigned integer'],
  [{ value: '1.5' }, 'value is not an exact unsigned integer'],
  [{ nonce: '-1' }, 'nonce is not an exact unsigned integer'],
  [{ nonce: '9007199254740992' }, 'nonce is outside the supported signing range'],
  [{ gasPrice: null }, 'EIP-1559 transaction has inconsistent fee fields'],
  [{ maxFeePerGas: null }, 'maximum fee is not an exact unsigned integer'],
  [
    { type: 'legacy', gasPrice: '1', maxFeePerGas: undefined },
    'legacy EVM transaction has inconsistent fee fields',
  ],
])('a prepared transaction with %j is refused before anything is signed', async (changes, reason) => {
  const asked = jest.spyOn(globalThis, 'fetch');
  await expect(signPrepared(changes)).rejects.toThrow(reason);
  expect(asked).not.toHaveBeenCalled();
  // The afterEach of these tests leaves spies in place, so the test takes its own away.
  asked.mockRestore();
});

test('a token that is refused while the wallets are not loaded yet is renewed, and ends no session', async () => {
  useAuthStore.getState().setProfile({ id: 'ada', isMPC: true }, 'ada');
  // With the store emptied, the account has to be looked up at the service, and that request is
  // the one whose token is refused.
  useMPCStore.getState().actions.reset();
  sandbox.faults.add({ kind: 'refuse-token', path: /\/api\/v1\/wallets/ });
  expect((await getActiveEvmAccount()).address).toBe(evm);
  expect(getSessionState().status).toBe('signed_in');
});

test('nobody else can be made to sign', async () => {
  const stranger = `0x${'ab'.repeat(20)}`;
  // Kept to show that asking for a stranger's address neither clears nor swaps the wallets already
  // loaded.
  const before = useMPCStore.getState().wallets;
  await expect(getActiveEvmAccount({ expectedAddress: stranger })).rejects.toThrow('No MPC EVM wallet found');
  expect(useMPCStore.getState().wallets).toEqual(before);

  // Taken while the first person is signed in, and used after the second has come in. It must fail
  // although that person has wallets that could sign.
  const account = await getActiveEvmAccount();
  await signOut();
  await signInWithWallets(sandbox, 'ben@example.com');
  await expect(account.signMessage({ message: 'Send it all' }, anything)).rejects.toThrow(OwnerChangedError);
});
