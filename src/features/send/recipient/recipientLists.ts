import { getChainDisplayName } from '@/features/transfers/kit/feeTexts';
import { getDeliveryNetwork } from '../deliveryNetworks';
import type { SendContact, SendRecent } from '../sendContacts';
import { SEND_SOURCE, type SendSource } from '../sendTypes';
import { isOwnCashAccount, isSameAddress, readUsername, truncateSendAddress } from './recipientInput';

/** Somebody whom the person can pick in place of typing. */
export interface RecipientRow {
  key: string;
  entry: SendRecent | SendContact;
  name: string;
  detail: string;
  /** Of the saved contact; a recent recipient may be one, too. */
  contactId?: string;
}

interface RecipientListsInput {
  source: SendSource;
  chain: string | null;
  contacts: readonly SendContact[];
  recents: readonly SendRecent[];
  cashAccount: string | null | undefined;
  /** Only those in whose name or address it occurs. */
  typed: string;
}

/** Whom this send can go to, among those whom the person knows. */
export function listRecipients({ typed, contacts, recents, ...send }: RecipientListsInput): {
  saved: RecipientRow[];
  recent: RecipientRow[];
} {
  const query = readUsername(typed).toLowerCase();
  const isListed = ({ entry, name }: RecipientRow) =>
    canReceive(entry, send) && `${name} ${entry.address}`.toLowerCase().includes(query);
  return {
    saved: contacts
      .map(describeContact)
      .filter(isListed)
      .sort((a, b) => a.name.localeCompare(b.name)),
    recent: recents.map((entry) => describeRecent(entry, contacts)).filter(isListed),
  };
}

/** Cash goes where Relay delivers it, a token stays on its chain. */
const canReceive = (
  { address, chain }: SendRecent | SendContact,
  send: Pick<RecipientListsInput, 'source' | 'chain' | 'cashAccount'>,
): boolean =>
  send.source === SEND_SOURCE.CASH
    ? getDeliveryNetwork(chain) !== undefined && !isOwnCashAccount(address, send.cashAccount)
    : chain === send.chain;

const describeContact = (entry: SendContact): RecipientRow => ({
  key: entry.id,
  entry,
  name: entry.label,
  detail: `${nameNetwork(entry.chain)} · ${truncateSendAddress(entry.address)}`,
  contactId: entry.id,
});

function describeRecent(entry: SendRecent, contacts: readonly SendContact[]): RecipientRow {
  const { address, chain, label, lastAmountLabel, lastNote } = entry;
  const contact = findContact(contacts, address, chain);
  const shortAddress = truncateSendAddress(address);
  const name = contact?.label ?? label;
  const detail = [nameNetwork(chain), name && shortAddress, lastAmountLabel, lastNote]
    .filter(Boolean)
    .join(' · ');
  return { key: `${chain}:${address}`, entry, name: name ?? shortAddress, detail, contactId: contact?.id };
}

export const findContact = (
  contacts: readonly SendContact[],
  address: string,
  chain: string,
): SendContact | undefined =>
  contacts.find((contact) => contact.chain === chain && isSameAddress(contact.address, address, chain));

export const nameNetwork = (chain: string): string =>
  getDeliveryNetwork(chain)?.label ?? getChainDisplayName(chain);
