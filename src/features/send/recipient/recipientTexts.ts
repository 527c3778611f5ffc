import { t } from '@/ui/language';
import { RECIPIENT_STATUS, type RecipientStatus, SEND_SOURCE, type SendSource } from '../sendTypes';
import {
  classifyRecipientInput,
  getAddressFamily,
  getChainFamily,
  isOwnCashAccount,
  readUsername,
} from './recipientInput';
import { nameNetwork } from './recipientLists';

interface Entry {
  source: SendSource;
  chain: string | null;
  input: string;
  status: RecipientStatus;
  cashAccount: string | null | undefined;
}

interface FieldMessage {
  text: string;
  isError: boolean;
}

/** What stands under the field while it holds no recipient. */
export function describeRecipientEntry(entry: Entry): FieldMessage | null {
  const text = readUsername(entry.input);
  const error = (message: string) => ({ text: message, isError: true });
  switch (entry.status) {
    case RECIPIENT_STATUS.TYPING:
    case RECIPIENT_STATUS.RESOLVING:
      // The same with each letter, or a screen reader would say it anew.
      return { text: t('sheets.username.checking', 'Checking…'), isError: false };
    case RECIPIENT_STATUS.NOT_FOUND:
      return error(describeNobody(entry, text));
    case RECIPIENT_STATUS.INVALID:
      return error(describeInvalid(entry, text));
    case RECIPIENT_STATUS.IDLE:
      return text ? describeUnfinished(text) : null;
    default:
      return null;
  }
}

const describeNobody = ({ source, chain }: Entry, username: string): string =>
  source === SEND_SOURCE.TOKEN && chain
    ? t('send.recipient.notFoundOn', 'We found nobody called {{username}} who can receive on {{network}}.', {
        username,
        network: nameNetwork(chain),
      })
    : t('send.recipient.notFound', 'We found nobody called {{username}}.', { username });

function describeInvalid({ source, chain, cashAccount }: Entry, address: string): string {
  const family = getAddressFamily(classifyRecipientInput(address));
  if (source === SEND_SOURCE.CASH && isOwnCashAccount(address, cashAccount)) {
    return t('send.recipient.ownCash', 'This is your own Cash account. Your Cash is already there.');
  }
  if (source === SEND_SOURCE.TOKEN && chain && family && family !== getChainFamily(chain)) {
    return t('send.recipient.otherFamily', 'This address can’t receive on {{network}}.', {
      network: nameNetwork(chain),
    });
  }
  return t('send.recipient.invalid', 'This is not a valid address. Copy it again and compare.');
}

/** Nothing is looked up yet, and the person may wonder why. */
function describeUnfinished(text: string): FieldMessage | null {
  const kind = classifyRecipientInput(text);
  if (kind === 'evm-partial') {
    const isError = text.length > 42;
    const length = t('send.recipient.length', 'A full address has 42 characters, this one has {{length}}.', {
      length: text.length,
    });
    return { text: length, isError };
  }
  if (kind !== 'unknown' || text.length < 3) return null;
  return {
    text: t('send.recipient.unreadable', 'Usernames have only letters, digits and “_”.'),
    isError: true,
  };
}
