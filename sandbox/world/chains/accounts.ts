import { digest } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { makeKeys } from '../people/keys.ts';
import { personById } from '../people/people.ts';
import { profileOf } from '../people/profiles.ts';
import { personIdByAddress } from '../people/wallets.ts';

const known = defineState(() => ({
  byPerson: new Map<string, { evm: string; solana: string }>(),
  byAddress: new Map<string, string>(),
}));

/** The address of the person's deposit wallet, which is known before the wallet is made. */
export const defaultVenueWallet = (personId: string): string => `0x${digest('venue', personId).slice(0, 40)}`;

/**
 * The addresses at which the chains know a person. A person's keys never change, so these are right even before
 * the wallet service has been asked for the wallets.
 */
export function accountsOf(
  sandbox: Sandbox,
  personId: string,
): { evm: string; solana: string; venue: string } {
  const { byPerson, byAddress } = known(sandbox);
  let own = byPerson.get(personId);
  if (!own) {
    const keys = makeKeys(sandbox, personId);
    const of = (chain: string) => keys.find((key) => key.chain === chain)?.address ?? '';
    own = { evm: of('ethereum'), solana: of('solana') };
    byPerson.set(personId, own);
    byAddress.set(own.evm.toLowerCase(), personId);
    byAddress.set(own.solana, personId);
  }
  const person = personById(sandbox, personId);
  const venue = person && profileOf(sandbox, person).polymarketProxyAddress;
  const accounts = {
    ...own,
    /** The person's wallet on the prediction venue; it holds the cash for bets. */
    venue: typeof venue === 'string' ? venue : defaultVenueWallet(personId),
  };
  byAddress.set(accounts.venue.toLowerCase(), personId);
  return accounts;
}

/** Whose own wallet this is, if anybody's. */
export function ownerOfAddress(sandbox: Sandbox, address: string): string | undefined {
  const { byAddress } = known(sandbox);
  return (
    byAddress.get(address) ?? byAddress.get(address.toLowerCase()) ?? personIdByAddress(sandbox, address)
  );
}
