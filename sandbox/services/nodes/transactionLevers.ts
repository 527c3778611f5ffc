import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../../world/chains/accounts.ts';
import { steerTransactions, TRANSACTION_FATES } from '../../world/chains/evm/chain.ts';
import { personByEmail } from '../../world/people/people.ts';

export function transactionLevers(sandbox: Sandbox): void {
  const walletOf = (email: string) => accountsOf(sandbox, personByEmail(sandbox, email).person.id).evm;
  addLever(sandbox, {
    path: '/transactions',
    name: 'Let transactions wait or fail',
    about: "This person's transactions on EVM chains wait for a block, or are undone by it.",
    fields: { email: field.email('Person'), fate: field.oneOf('Fate', TRANSACTION_FATES) },
    run({ email, fate }) {
      steerTransactions(sandbox, walletOf(email), fate);
      return { message: `A transaction of ${email} now ${fate}.` };
    },
  });
  addLever(sandbox, {
    path: '/transactions',
    method: 'DELETE',
    name: 'Let transactions through',
    about: 'Those that have waited arrive, too.',
    fields: { email: field.email('Person') },
    run({ email }) {
      steerTransactions(sandbox, walletOf(email));
      return { message: `The transactions of ${email} go through again.` };
    },
  });
}
