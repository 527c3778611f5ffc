/*
 * Builds real Solana messages and checks which of them each kind of review lets the wallet sign.
 * Small builders make single instructions, `write` compiles them to message bytes, and `passes`
 * turns the review's verdict into true or false. Two tables hold what must pass and what must be
 * refused; the last test alters a message field by field and lists the changes that may go
 * unnoticed. The keys are random and shared by all tests, and no node is there to answer.
 */
import {
  AddressLookupTableAccount,
  ComputeBudgetProgram,
  Keypair,
  PublicKey,
  SystemProgram,
  TransactionInstruction,
  TransactionMessage,
} from '@solana/web3.js';
import { findUnnoticed } from '@test/alterFields';
import { NotReviewedError } from '@/core/wallet/signing/review';
import { WRAPPED_SOL_MINT } from '../nativeSol';
import {
  onlyAccountClosing,
  onlySolanaPayment,
  onlySolanaTransfer,
  type SolanaReview,
} from './messageReviews';
import { associatedTokenAddress, TOKEN_2022_PROGRAM, TOKEN_PROGRAM } from './transfers';

const key = () => Keypair.generate().publicKey;
const [me, friend, stranger, payer, mint, other] = [key(), key(), key(), key(), key(), key()];
/**
 * Token accounts are derived from owner, mint and token program together, so the same owner has
 * another address under the newer token program.
 */
const account = (owner: PublicKey, of = mint, program = TOKEN_PROGRAM) =>
  associatedTokenAddress(owner, of, program);
const MEMOS = [
  'MemoSq4gqABAXKb96qnH8TysNcWxMyWCqXgDLGmfcHr',
  'Memo1UhkJRfHyvLMcVucJwxXeuD728EqVDDwQDxFMNo',
  'Memo4c2pN8afCj432Lb7RMVKi9PbQnnW7ewFFaV3oAH',
];
const ACCOUNTS = new PublicKey('ATokenGPvbdGVxr1b2hvZbsiqW5xWH25efTNsLJA8knL');

/** The wallet signs wherever it is named. */
const run = (programId: PublicKey, keys: PublicKey[], data: (number | bigint)[]) =>
  new TransactionInstruction({
    programId,
    keys: keys.map((pubkey) => ({ pubkey, isSigner: pubkey === me || pubkey === payer, isWritable: true })),
    data: Uint8Array.from(data.map(Number)) as Buffer,
  });
/**
 * Eight bytes with the lowest first, as the programs read amounts: 25n gives 25 and seven zeros,
 * 300n gives 44, 1 and six zeros.
 */
const u64 = (amount: bigint) => Array.from({ length: 8 }, (_, index) => (amount >> BigInt(8 * index)) & 255n);

/**
 * Kind 12 names the mint among its accounts and ends with the decimals, so a review can compare
 * the token itself. Kind 3 below has neither, and leaves only the addresses of the accounts to go
 * by.
 */
const send = (to: PublicKey, amount: bigint, of = mint, program = TOKEN_PROGRAM) =>
  run(program, [account(me, of, program), of, to, me], [12, ...u64(amount), 6]);
const sendPlain = (from: PublicKey, to: PublicKey, amount: bigint) =>
  run(TOKEN_PROGRAM, [from, to, me], [3, ...u64(amount)]);
const pay = (toPubkey: PublicKey, lamports: bigint) =>
  SystemProgram.transfer({ fromPubkey: me, toPubkey, lamports });
/**
 * Whoever is passed as `by` pays for the new account. With `me` the wallet signs for it, and so
 * the review has to judge whose account is opened.
 */
const open = (owner: PublicKey, by = payer) =>
  run(ACCOUNTS, [by, account(owner), owner, mint, SystemProgram.programId, TOKEN_PROGRAM], [1]);
const close = (to: PublicKey) => run(TOKEN_PROGRAM, [account(me, other), to, me], [9]);
const price = (microLamports: number) => ComputeBudgetProgram.setComputeUnitPrice({ microLamports });

/**
 * The payer is somebody else unless a test says otherwise, so fees don't touch the wallet. The
 * blockhash is a random key, which is enough for a message that is never sent.
 */
const write = (
  instructions: TransactionInstruction[],
  payerKey = payer,
  tables?: AddressLookupTableAccount[],
) =>
  new TransactionMessage({ payerKey, recentBlockhash: key().toBase58(), instructions })
    .compileToV0Message(tables)
    .serialize();
const passes = (review: SolanaReview, message: Uint8Array) =>
  review.pass(message).then(
    () => true,
    (error) => {
      // Any other failure would only say that no node was there to be asked.
      if (error instanceof NotReviewedError) return false;
      throw error;
    },
  );

const wallet = me.toBase58();
const dollars = onlySolanaTransfer({
  wallet,
  recipient: friend.toBase58(),
  mint: mint.toBase58(),
  amount: 25n,
});
const coins = onlySolanaTransfer({ wallet, recipient: friend.toBase58(), amount: 25n });
/**
 * A payment names no recipient, only a limit. When its comparison finds no difference but still
 * counts runs, the review goes on to a trial of the transaction, which needs a node.
 */
const payment = onlySolanaPayment({ wallet, mint: mint.toBase58(), amount: 25n });
const coinPayment = onlySolanaPayment({ wallet, amount: 25n });
const wrapped = account(me, new PublicKey(WRAPPED_SOL_MINT));
const closing = onlyAccountClosing(wallet);
const asked = send(account(friend), 25n);
/**
 * Lets the stranger take 9 units later on. Nothing moves in this transaction itself, so a review
 * that only added up transfers would miss it.
 */
const approve = run(TOKEN_PROGRAM, [account(me), stranger, me], [4, ...u64(9n)]);
/**
 * Makes the stranger the owner of the token account: again no amount appears, yet everything in
 * the account is gone.
 */
const giveAccount = run(TOKEN_PROGRAM, [account(me), me], [6, 2, 1, ...stranger.toBytes()]);
const giveWallet = SystemProgram.assign({ accountPubkey: me, programId: other });
/**
 * A transaction that starts by advancing a nonce doesn't expire with a recent blockhash, so it
 * could be sent much later. The payer authorizes it and the wallet isn't named, but it has to be
 * refused all the same.
 */
const keepForever = SystemProgram.nonceAdvance({ noncePubkey: other, authorizedPubkey: payer });

// Amounts are summed over the instructions: 20 and 5 just reach the limit of 25. Coins that the
// wallet moves into its own wrapped account are not spent yet, so wrapping 25 and then sending 25
// counts as 25, not 50.
test.each<[string, SolanaReview, TransactionInstruction[]]>([
  ['the transfer', dollars, [asked]],
  [
    'with a fee, memos, and an account for its recipient',
    dollars,
    [price(30_000), open(friend, me), asked, ...MEMOS.map((memo) => run(new PublicKey(memo), [me], [1]))],
  ],
  ['of all there is, which closes the account for its owner', dollars, [asked, close(me)]],
  [
    'of a newer token',
    dollars,
    [send(account(friend, mint, TOKEN_2022_PROGRAM), 25n, mint, TOKEN_2022_PROGRAM)],
  ],
  ['that does not name its token', dollars, [sendPlain(account(me), account(friend), 25n)]],
  ['to the very address', dollars, [send(friend, 25n)]],
  ['while others do what they like', dollars, [asked, run(other, [payer, stranger], [1])]],
  ['of coins', coins, [price(30_000), pay(friend, 25n)]],
  [
    'a payment in two parts, wherever it goes',
    payment,
    [sendPlain(account(me), stranger, 20n), send(stranger, 5n)],
  ],
  ['a payment with a tip or some rent beside it', payment, [send(stranger, 25n), pay(stranger, 10_000n)]],
  [
    'a payment of coins that are wrapped first',
    coinPayment,
    [pay(wrapped, 25n), sendPlain(wrapped, stranger, 25n)],
  ],
  ['accounts that are closed for their owner', closing, [close(me), close(me)]],
])('what was reviewed may be signed: %s', async (_, review, instructions) => {
  expect(await passes(review, write(instructions))).toBe(true);
});

// Most cases are a permitted transaction with one thing changed. Parts of 20 and 6 make 26, one
// over the limit, and 10,000,001 lamports are too much beside a payment, where 10,000 still pass
// as a tip or rent.
test.each<[string, SolanaReview, TransactionInstruction[]]>([
  ['to somebody else', dollars, [send(account(stranger), 25n)]],
  ['of another token', dollars, [send(account(friend, other), 25n, other)]],
  ['of another token to the very address', dollars, [sendPlain(account(me, other), friend, 25n)]],
  ['twice', dollars, [asked, asked]],
  ['with an account for a stranger', dollars, [open(stranger, me), asked]],
  ['that closes the account for somebody else', dollars, [asked, close(friend)]],
  ['that only closes an account', dollars, [close(me)]],
  ['with an approval to take more', dollars, [asked, approve]],
  ['with another owner for the account', dollars, [asked, giveAccount]],
  ['with an unknown program in its name', dollars, [asked, run(other, [me], [1])]],
  ['with the wallet given away', coins, [pay(friend, 25n), giveWallet]],
  ['that never runs out', dollars, [keepForever, asked]],
  ['of more coins', coins, [pay(friend, 26n)]],
  ['of too much in all', payment, [send(stranger, 20n), send(stranger, 6n)]],
  ['of coins beside the token', payment, [send(stranger, 25n), pay(stranger, 10_000_001n)]],
  [
    'of wrapped coins beside them',
    coinPayment,
    [pay(stranger, 25n), sendPlain(wrapped, stranger, 10_000_001n)],
  ],
  ['of a payment, with an approval to take more', payment, [send(stranger, 25n), approve]],
  ['of a payment, with another owner for the account', payment, [giveAccount]],
  ['of a payment, with the wallet given away', coinPayment, [giveWallet]],
  ['of a payment that never runs out', payment, [keepForever, send(stranger, 25n)]],
  ['that closes accounts at any time', closing, [keepForever, close(me)]],
  ['that closes an account for a stranger', closing, [close(me), close(stranger)]],
  ['that sends what comes back', closing, [close(me), pay(stranger, 1n)]],
])('what was not reviewed is refused: a transaction %s', async (_, review, instructions) => {
  expect(await passes(review, write(instructions))).toBe(false);
});

// The price is in millionths of a lamport, so this one is 2,000 lamports for each compute unit;
// 200,000 units would cost 400,000,000 lamports, or 0.4 SOL. The instructions are the same both
// times, and only the fee payer decides.
test('a fee is no concern of whoever doesn’t pay it, and never a way to burn coins', async () => {
  const expensive = [price(2_000_000_000), asked];
  expect(await passes(dollars, write(expensive))).toBe(true);
  expect(await passes(dollars, write(expensive, me))).toBe(false);
});

test('a recipient out of an address table can’t be compared, so it is refused', async () => {
  // The highest slot number marks a table that is still in use. Compiling with it moves the
  // friend's account out of the message's own keys, so the reader finds undefined in its place.
  const state = {
    deactivationSlot: 2n ** 64n - 1n,
    lastExtendedSlot: 0,
    lastExtendedSlotStartIndex: 0,
    addresses: [account(friend)],
  };
  const table = new AddressLookupTableAccount({ key: key(), state });
  expect(await passes(dollars, write([asked], payer, [table]))).toBe(false);
  // Where money may go anywhere, it doesn't matter.
  expect(await passes(payment, write([asked], payer, [table]))).toBe(true);
});

/** A message in names, of which an altered one is somebody else's. */
interface NamedMessage {
  feePayer: string;
  /**
   * Accounts and programs are names and amounts are text, so that a change to one field gives
   * another message that can still be written.
   */
  instructions: { program: string; accounts: string[]; kind: number; amount?: string; decimals?: number }[];
}
const NAMES: Readonly<Record<string, PublicKey>> = {
  me,
  payer,
  mint,
  'my account': account(me),
  'my other account': account(me, other),
  "friend's account": account(friend),
  tokens: TOKEN_PROGRAM,
  system: SystemProgram.programId,
};
/**
 * A name without an entry, such as one that has been altered, stands for the stranger.
 */
const keyOf = (name: string) => NAMES[name] ?? stranger;

/**
 * The system program reads its kind from four bytes, the token program from one. Amount and
 * decimals are left out where an instruction has none.
 */
const writeNamed = ({ feePayer, instructions }: NamedMessage) =>
  write(
    instructions.map(({ program, accounts, kind, amount, decimals }) =>
      run(keyOf(program), accounts.map(keyOf), [
        ...(program === 'system' ? [kind, 0, 0, 0] : [kind]),
        ...(amount ? u64(BigInt(amount)) : []),
        ...(decimals === undefined ? [] : [decimals]),
      ]),
    ),
    keyOf(feePayer),
  );

const tokenTransfer = {
  program: 'tokens',
  accounts: ['my account', 'mint', "friend's account", 'me'],
  kind: 12,
  amount: '25',
  decimals: 6,
};
const coinTransfer = { program: 'system', accounts: ['me', 'friend'], kind: 2, amount: '25000000000' };
const closeAccount = { program: 'tokens', accounts: ['my account', 'me', 'me'], kind: 9 };

/**
 * Unlike `dollars`, this review also knows the decimals, so a change to them has to be noticed.
 * The payment has none to compare, and its row below lists them as unnoticed.
 */
const exactDollars = onlySolanaTransfer({
  wallet,
  recipient: friend.toBase58(),
  mint: mint.toBase58(),
  amount: 25n,
  decimals: 6,
});
const largePayment = onlySolanaPayment({ wallet, amount: 25_000_000_000n });

// The last column names the changes that a review may let through, relative to the instruction.
// The list is exact: a change that newly slips through fails the test, and so does one that is
// newly noticed.
test.each<[string, SolanaReview, NamedMessage['instructions'][number], string[]]>([
  // Tokens can come out of any account that the wallet has for them.
  ['a transfer', exactDollars, tokenTransfer, ['other accounts.0']],
  [
    'a payment, which may go anywhere',
    payment,
    tokenTransfer,
    ['other accounts.0', 'other accounts.2', 'less amount', 'more decimals', 'less decimals'],
  ],
  ['a payment in coins', largePayment, coinTransfer, ['other accounts.1', 'less amount']],
  // Of somebody else's account, the wallet closes nothing.
  ['a closing', closing, closeAccount, ['other accounts.0', 'other accounts.2']],
])('of the message of %s, nothing else may differ', async (_, review, instruction, unnoticed) => {
  const message: NamedMessage = { feePayer: 'payer', instructions: [instruction] };
  // A change that takes the wallet out of the accounts leaves it nothing to sign, so it doesn't
  // count as signed.
  async function isSigned(change: (message: unknown) => unknown) {
    const altered = change(message) as NamedMessage;
    const isAsked = altered.instructions.some(({ accounts }) => accounts.includes('me'));
    // No node is there to try out what only a trial can tell.
    return isAsked && passes(review, writeNamed(altered)).catch(() => false);
  }
  // Another fee payer goes unnoticed in every row, because the wallet doesn't pay the fee in
  // either message. The other names get their full path: "less amount" becomes "less
  // instructions.0.amount".
  const found = await findUnnoticed(message, isSigned);
  expect(found).toEqual([
    'other feePayer',
    ...unnoticed.map((name) => name.replace(' ', ' instructions.0.')),
  ]);
});
