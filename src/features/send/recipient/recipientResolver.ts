import * as v from 'valibot';
import { trackFlowStep } from '@/core/analytics';
import { isAddressValid } from '@/core/assets/formatters/addresses';
import { selectWalletInfo, useAuthStore } from '@/core/auth/authStore';
import { AnyText } from '@/core/schemas';
import { APP_CHAIN } from '@/core/sdk/chains';
import { noteOwner } from '@/core/session/owner';
import { secureCoreService } from '@/core/wallet/secure/secureCoreService';
import { haptics } from '@/ui/haptics';
import { getDefaultDeliveryNetwork, SOLANA_DELIVERY_NETWORK } from '../deliveryNetworks';
import type { SendContact, SendRecent } from '../sendContacts';
import { useSendFlowStore } from '../sendFlowStore';
import {
  type AddressFamily,
  type DestinationAddresses,
  RECIPIENT_KIND,
  RECIPIENT_STATUS,
  SEND_SOURCE,
  type SendRecipient,
} from '../sendTypes';
import { resolveSendWalletAddress } from '../useSendFlow';
import {
  classifyRecipientInput,
  getAddressFamily,
  getChainFamily,
  isAddressOfChain,
  isOwnCashAccount,
  readUsername,
} from './recipientInput';
import { canReceive, OWN_CASH_ACCOUNT } from './recipientLists';

/** Between the last key of a username and its look-up. */
const USERNAME_PAUSE_MS = 400;
/** Up to here, a text that is nothing yet may still become something. */
const LONGEST_UNFINISHED_TEXT = 25;

/** Whether the text or choice that an answer belongs to still stands. */
type IsCurrent = () => boolean;

/** Turns what is typed or picked into the recipient of the open send. Answers for an earlier text are dropped. */
export function createRecipientResolver() {
  let attempts = 0;
  let pause: ReturnType<typeof setTimeout> | undefined;

  function startAttempt(typed?: string): IsCurrent {
    clearTimeout(pause);
    attempts += 1;
    const attempt = attempts;
    const owner = noteOwner();
    // Another token empties the field without a word to us.
    const isInField = () => useSendFlowStore.getState().recipientInput === typed;
    return () => attempt === attempts && owner.isCurrent() && isInField();
  }

  return {
    classifyAndResolve(typed: string): void {
      const isCurrent = startAttempt(typed);
      const text = readUsername(typed);
      const kind = classifyRecipientInput(text);
      if (getAddressFamily(kind) || (kind === 'unknown' && text.length > LONGEST_UNFINISHED_TEXT)) {
        void resolveAddress(text, isCurrent);
      } else if (kind === 'username') {
        useSendFlowStore.getState().setRecipientStatus(RECIPIENT_STATUS.TYPING);
        pause = setTimeout(() => void resolveUsername(text, isCurrent), USERNAME_PAUSE_MS);
      }
    },
    /** Takes over somebody from the lists. False when this send cannot go to them. */
    handleSelectRecent(entry: SendRecent | SendContact): boolean {
      startAttempt();
      return selectRecent(entry);
    },
    /** Nothing that is still under way counts any more. */
    stop(): void {
      startAttempt();
    },
  };
}

/** The chain for which an address of a family would be meant in this send; null when the token is not on one. */
export function resolveBoundChain(family: AddressFamily): string | null {
  const { source, chain } = useSendFlowStore.getState();
  if (source === SEND_SOURCE.CASH) return getDefaultDeliveryNetwork(family).key;
  return chain && getChainFamily(chain) === family ? chain : null;
}

async function resolveAddress(address: string, isCurrent: IsCurrent): Promise<void> {
  const family = getAddressFamily(classifyRecipientInput(address));
  const { valid } = await isAddressValid(address);
  if (!isCurrent()) return;
  const chain = valid && family && resolveBoundChain(family);
  if (!chain || !isAddressOfChain(address, chain)) {
    refuse(RECIPIENT_STATUS.INVALID);
    return;
  }
  const isOwnAccount = isOwnCashAccount(address, readCashAccount());
  accept('address', {
    address,
    label: isOwnAccount ? OWN_CASH_ACCOUNT : null,
    status: RECIPIENT_STATUS.VALID_ADDRESS,
    chain,
    kind: isOwnAccount ? RECIPIENT_KIND.PREDICTION_MARKETS : RECIPIENT_KIND.DIRECT,
    destinationAddresses: { [family]: address },
  });
}

async function resolveUsername(username: string, isCurrent: IsCurrent): Promise<void> {
  if (!isCurrent()) return;
  useSendFlowStore.getState().setRecipientStatus(RECIPIENT_STATUS.RESOLVING);
  const destinationAddresses = await findAddresses(username);
  if (!isCurrent()) return;
  const { source, chain: tokenChain } = useSendFlowStore.getState();
  const cashFamily = destinationAddresses.eip155 ? 'eip155' : 'solana';
  const chain = source === SEND_SOURCE.CASH ? getDefaultDeliveryNetwork(cashFamily).key : tokenChain;
  const family = chain && getChainFamily(chain);
  const address = family && destinationAddresses[family];
  if (!chain || !address) {
    refuse(RECIPIENT_STATUS.NOT_FOUND);
    return;
  }
  accept('username', {
    address,
    label: `${username}.nuvra`,
    status: RECIPIENT_STATUS.RESOLVED_USERNAME,
    chain,
    kind: RECIPIENT_KIND.USERNAME,
    destinationAddresses,
  });
}

const ResolvedUsername = v.object({
  success: v.literal(true),
  addresses: v.object({ bnbAddress: AnyText, solAddress: AnyText }),
});

/** The addresses under which a username receives; none when nobody has it, or when it could not be looked up. */
async function findAddresses(username: string): Promise<DestinationAddresses> {
  const answer = await secureCoreService
    .getSDK()
    ?.user.resolveUsername(username)
    .catch(() => undefined);
  const read = v.safeParse(ResolvedUsername, answer);
  if (!read.success) return {};
  const { bnbAddress, solAddress } = read.output.addresses;
  return {
    ...(isAddressOfChain(bnbAddress, APP_CHAIN.BASE) && { eip155: bnbAddress.trim() }),
    ...(isAddressOfChain(solAddress, APP_CHAIN.SOLANA) && { solana: solAddress.trim() }),
  };
}

function selectRecent(entry: SendRecent | SendContact): boolean {
  const { source, chain: tokenChain, setRecipientInput, setRecipient } = useSendFlowStore.getState();
  const { address, chain, label } = entry;
  if (!canReceive(entry, { source, chain: tokenChain, cashAccount: readCashAccount() })) {
    haptics.error();
    return false;
  }
  const isContact = !('lastUsed' in entry);
  setRecipientInput(address);
  setRecipient({
    address,
    label: label || null,
    status: RECIPIENT_STATUS.VALID_ADDRESS,
    chain,
    kind: isContact ? RECIPIENT_KIND.CONTACT : RECIPIENT_KIND.DIRECT,
    destinationAddresses: { [chain === APP_CHAIN.SOLANA ? 'solana' : 'eip155']: address },
  });
  const isNetworkKnown = !isContact || !entry.isNetworkOpen;
  if (source === SEND_SOURCE.CASH && isNetworkKnown) chooseNetwork(chain);
  report('recipient_selected', isContact ? 'saved_contact' : 'recent', chain);
  haptics.success();
  return true;
}

function accept(method: 'address' | 'username', recipient: SendRecipient): void {
  const { source, setRecipient } = useSendFlowStore.getState();
  const isCash = source === SEND_SOURCE.CASH;
  // That account exists on Polygon only: cash that arrives for it elsewhere is lost.
  if (isCash && isOwnCashAccount(recipient.address, readCashAccount())) {
    refuse(RECIPIENT_STATUS.INVALID);
    return;
  }
  haptics.success();
  setRecipient(recipient);
  // Of the EVM networks the person chooses one.
  if (isCash && recipient.chain === SOLANA_DELIVERY_NETWORK.key) chooseNetwork(recipient.chain);
  report('recipient_resolved', method, recipient.chain);
}

function refuse(status: typeof RECIPIENT_STATUS.INVALID | typeof RECIPIENT_STATUS.NOT_FOUND): void {
  const { setRecipient, setRecipientStatus } = useSendFlowStore.getState();
  haptics.error();
  setRecipient(null);
  setRecipientStatus(status);
}

function chooseNetwork(network: string): void {
  const wallet = resolveSendWalletAddress(network, selectWalletInfo(useAuthStore.getState()));
  useSendFlowStore.getState().setDeliveryNetwork(network, wallet);
}

function report(step: string, method: string, chain: string): void {
  const { source } = useSendFlowStore.getState();
  void trackFlowStep('send', step, { feature: 'wallet', method, chain, source });
}

const readCashAccount = () => useAuthStore.getState().user?.polymarketProxyAddress;
