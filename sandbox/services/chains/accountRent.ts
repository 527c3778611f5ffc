/*
 * Offers a route that prepares the closing of a person's empty Solana token accounts, and a lever
 * that makes such accounts. The route itself closes nothing: it finds the accounts, adds up their
 * balances and hands out transactions for the owner to sign. The lever puts the rent on each
 * account it opens, and that is the balance which the route adds up later.
 */
import { formatUnits } from 'viem';
import { backend, bodyOf, needText, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../../world/chains/accounts.ts';
import { balanceOf, mint } from '../../world/chains/ledger.ts';
import { latestBlockhash } from '../../world/chains/solana/chain.ts';
import { heldBy } from '../../world/chains/solana/programs.ts';
import { writeTransaction } from '../../world/chains/solana/solanaMessage.ts';
import {
  mintAt,
  openTokenAccount,
  PYUSD,
  TOKEN_ACCOUNT_RENT,
  type TokenAccount,
  tokenAccountAt,
  tokenAccountsOf,
} from '../../world/chains/solana/tokenAccounts.ts';
import { solanaAddress } from '../../world/money/holdings.ts';
import { personByEmail, requireCaller } from '../../world/people/people.ts';

/** More would not fit into a transaction. */
const MOST_CLOSED_AT_ONCE = 10;
const CLOSE = 9;

/** Gives people back the rent of Solana token accounts in which nothing lies any more. */
export function accountRent(sandbox: Sandbox): void {
  backend(sandbox, (routes) => {
    routes.post('/solana/refund/prepare', async (c) => {
      const person = requireCaller(sandbox, c);
      const owner = needText(await bodyOf(c), 'userPubkey');
      // The wallet comes from the request, so it is compared with the caller's own before anything
      // about it is told.
      if (owner !== accountsOf(sandbox, person.id).solana) {
        throw new Refusal(403, 'NOT_YOUR_WALLET', 'This wallet belongs to somebody else.');
      }
      const empty = tokenAccountsOf(sandbox, owner).filter((account) => heldBy(sandbox, account) === 0n);
      // An account can be empty of its token and still have a balance at its own address; that
      // balance is the rent.
      const rent = empty.reduce((sum, { address }) => sum + balanceOf(sandbox, 'solana', address), 0n);
      const transactions = [];
      // With 23 empty accounts this gives three transactions, for 10, 10 and 3 of them. With none
      // the list stays empty, and the answer carries a message instead.
      for (let at = 0; at < empty.length; at += MOST_CLOSED_AT_ONCE) {
        const batch = empty.slice(at, at + MOST_CLOSED_AT_ONCE);
        transactions.push({ serializedTransaction: prepareClosing(sandbox, owner, batch) });
      }
      return c.json({
        success: true,
        transactions,
        summary: { accountsToClose: empty.length, totalRentSol: Number(formatUnits(rent, 9)) },
        ...(empty.length === 0 && { message: 'All your token accounts are in use.' }),
      });
    });
  });

  addLever(sandbox, {
    path: '/empty-token-accounts',
    name: 'Leave empty token accounts',
    about:
      'Opens Solana token accounts for a person in which nothing lies, so that their rent can be refunded.',
    fields: { email: field.email('Person'), count: field.number('Accounts') },
    run({ email, count }) {
      openEmptyAccounts(sandbox, personByEmail(sandbox, email).person.id, count);
      return { message: `${email} has ${count} more empty token accounts.` };
    },
  });
}

/** The owner pays the fee and signs alone. */
function prepareClosing(sandbox: Sandbox, owner: string, accounts: readonly TokenAccount[]): string {
  // The order of the accounts counts: the one to close, the one that receives its rent, and the
  // one that may close it. The owner is both of the last two. The program comes from each
  // account's mint, so one batch can mix token programs.
  const instructions = accounts.map(({ address, mint: { program } }) => ({
    program,
    accounts: [
      { address, isWritable: true },
      { address: owner, isWritable: true },
      { address: owner, isSigner: true },
    ],
    data: Uint8Array.of(CLOSE),
  }));
  const transaction = writeTransaction(owner, latestBlockhash(sandbox).blockhash, instructions);
  return Buffer.from(transaction).toString('base64');
}

export function openEmptyAccounts(sandbox: Sandbox, personId: string, count: number): void {
  const owner = accountsOf(sandbox, personId).solana;
  const token = mintAt(PYUSD);
  // Checked before the loop, so a refusal leaves no accounts behind.
  if (!token || balanceOf(sandbox, 'solana', owner, PYUSD) > 0n) {
    throw new Refusal(409, 'NOT_EMPTY', 'Whoever holds PYUSD cannot have empty accounts for it.');
  }
  // The number goes into the address, while opened counts only new accounts. If numbers 0 to 2 are
  // taken and count is 2, three are skipped, and 3 and 4 are opened. A count of zero opens none.
  for (let opened = 0, number = 0; opened < count; number += 1) {
    const address = solanaAddress('empty token account', personId, String(number));
    if (tokenAccountAt(sandbox, address)) continue;
    openTokenAccount(sandbox, { address, owner, mint: token });
    mint(sandbox, 'solana', address, 'native', TOKEN_ACCOUNT_RENT);
    opened += 1;
  }
}
