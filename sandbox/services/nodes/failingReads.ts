/*
 * Makes chosen venue wallets unreadable to the nodes of one sandbox. One lever adds a person's
 * wallet to a set, another empties the set, and each read is checked against it before it is
 * answered with an error.
 */
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { accountsOf } from '../../world/chains/accounts.ts';
import { NodeRefusal } from '../../world/chains/evm/transactions.ts';
import { personByEmail } from '../../world/people/people.ts';

/** Addresses whose state no node can find, in lower case and without their "0x", as they stand in call data. */
const unreadable = defineState(() => new Set<string>());

/** Refuses a read that asks about one of them. */
export function refuseFailingRead(sandbox: Sandbox, method: unknown, params: unknown): void {
  // Other methods pass even when they name such a wallet, so transactions can still be sent.
  if (unreadable(sandbox).size === 0 || (method !== 'eth_call' && method !== 'eth_getBalance')) return;
  // Searching the whole text finds an address wherever it stands, as a parameter of its own or
  // padded within call data. Lower case makes checksummed addresses match too.
  const asked = JSON.stringify(params ?? []).toLowerCase();
  if ([...unreadable(sandbox)].some((address) => asked.includes(address))) {
    throw new NodeRefusal('missing trie node', -32000);
  }
}

export function failingReadLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/venue-wallet/failing-reads',
    name: 'Fail reads of a venue wallet',
    about:
      "The nodes can't read the balances of a person's wallet on the venue. Their own wallet reads as usual.",
    fields: { email: field.email('Person') },
    run({ email }) {
      const { venue } = accountsOf(sandbox, personByEmail(sandbox, email).person.id);
      unreadable(sandbox).add(venue.slice(2).toLowerCase());
      return { message: `Reads of ${venue} fail.` };
    },
  });

  addLever(sandbox, {
    path: '/venue-wallet/failing-reads',
    method: 'DELETE',
    name: 'Read venue wallets again',
    about: 'The nodes read every wallet as usual.',
    fields: {},
    run() {
      // This frees the wallets of all people at once, not just one person's.
      unreadable(sandbox).clear();
      return { message: 'Every wallet can be read.' };
    },
  });
}
