import {
  Connection,
  Keypair,
  PublicKey,
  SystemProgram,
  TransactionInstruction,
  TransactionMessage,
  VersionedTransaction,
} from '@solana/web3.js';
import { type ConnectedSandbox, connectSandbox } from '../../../jest/sandbox';
import { balanceOf, mint } from '../../world/chains/ledger.ts';
import { TOKEN_PROGRAM } from '../../world/chains/solana/tokenAccounts.ts';

const USDC = 'EPjFWdd5AufqSSqeM2qN1xzybapC8G4wEGGkZwyTDt1v';

let sandbox: ConnectedSandbox;
let node: Connection;
let owner: Keypair;
beforeEach(() => {
  sandbox = connectSandbox();
  node = new Connection('http://localhost:8787/rpc/solana', {
    commitment: 'confirmed',
    fetch: globalThis.fetch,
  });
  owner = Keypair.generate();
  mint(sandbox, 'solana', owner.publicKey.toBase58(), 'native', 10_000_000n);
  mint(sandbox, 'solana', owner.publicKey.toBase58(), USDC, 7n);
});
afterEach(() => sandbox.disconnect());

async function signed(instructions: TransactionInstruction[], signer = owner): Promise<VersionedTransaction> {
  const { blockhash } = await node.getLatestBlockhash();
  const message = new TransactionMessage({
    payerKey: owner.publicKey,
    recentBlockhash: blockhash,
    instructions,
  });
  const transaction = new VersionedTransaction(message.compileToV0Message());
  transaction.signatures = [new Uint8Array(64)];
  if (signer === owner) transaction.sign([owner]);
  return transaction;
}

const transferTo = (toPubkey: PublicKey, lamports: number) =>
  SystemProgram.transfer({ fromPubkey: owner.publicKey, toPubkey, lamports });

test('what people hold lies in accounts that the library can read', async () => {
  const { value } = await node.getParsedTokenAccountsByOwner(owner.publicKey, { mint: new PublicKey(USDC) });
  expect(value[0]?.account.data.parsed.info).toMatchObject({
    mint: USDC,
    tokenAmount: { amount: '7', decimals: 6 },
  });
  const account = value[0]?.pubkey as PublicKey;
  expect((await node.getTokenAccountBalance(account)).value.uiAmount).toBe(0.000007);
  expect((await node.getAccountInfo(account))?.data.length).toBe(165);
  for (const address of [account, new PublicKey(USDC)]) {
    expect((await node.getAccountInfo(address))?.owner.toBase58()).toBe(TOKEN_PROGRAM);
  }
  expect(await node.getAccountInfo(Keypair.generate().publicKey)).toBeNull();
  expect((await node.getAddressLookupTable(Keypair.generate().publicKey)).value).toBeNull();
});

test('an empty token account is closed for its rent, a full one is not', async () => {
  const { value } = await node.getTokenAccountsByOwner(owner.publicKey, { mint: new PublicKey(USDC) });
  const account = value[0]?.pubkey as PublicKey;
  const close = new TransactionInstruction({
    programId: new PublicKey(TOKEN_PROGRAM),
    keys: [
      { pubkey: account, isSigner: false, isWritable: true },
      { pubkey: owner.publicKey, isSigner: false, isWritable: true },
      { pubkey: owner.publicKey, isSigner: true, isWritable: false },
    ],
    data: Uint8Array.of(9) as Buffer,
  });
  const tried = await node.simulateTransaction(await signed([close]));
  expect(tried.value.err).toEqual({ InstructionError: [0, { Custom: 11 }] });
  mint(sandbox, 'solana', owner.publicKey.toBase58(), USDC, -7n);
  await node.sendRawTransaction((await signed([close])).serialize());
  expect(balanceOf(sandbox, 'solana', owner.publicKey.toBase58())).toBe(10_000_000n + 2_039_280n - 5000n);
  expect(await node.getAccountInfo(account)).toBeNull();
});

test('the node refuses what no block would take', async () => {
  const friend = Keypair.generate().publicKey;
  const forged = await signed([transferTo(friend, 2_000_000)], Keypair.generate());
  await expect(node.sendRawTransaction(forged.serialize())).rejects.toThrow('signature verification failure');
  const tooMuch = await signed([transferTo(friend, 10_000_000)]);
  await expect(node.sendRawTransaction(tooMuch.serialize())).rejects.toThrow('custom program error: 0x1');
  const good = (await signed([transferTo(friend, 2_000_000)])).serialize();
  await node.sendRawTransaction(good);
  await expect(node.sendRawTransaction(good)).rejects.toThrow('already been processed');
  // Without a preflight the node takes what it will never see land.
  const id = await node.sendRawTransaction(forged.serialize(), { skipPreflight: true });
  expect((await node.getSignatureStatus(id)).value).toBeNull();
  expect(balanceOf(sandbox, 'solana', friend.toBase58())).toBe(2_000_000n);
});
