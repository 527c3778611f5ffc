import type { TypedDataRecord } from '@/core/predictions/purchases/purchaseRecords';
import { isRecord, readText, type UnknownRecord } from '@/core/records';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { t } from '@/ui/language';
import type { ComboAccount } from './comboAccount';

/** What the person sees and agrees to, in millionths as text. */
interface ComboTerms {
  direction: 'BUY' | 'SELL';
  /** Dollars for a buy, shares for a sale. */
  gives: string;
  /** Shares for a buy, each of which pays a dollar if every pick wins; dollars for a sale. */
  gets: string;
}

export class ComboQuoteMismatchError extends Error {
  override name = 'ComboQuoteMismatchError';
  constructor() {
    super(
      t(
        'combo.quote.mismatch',
        'This quote does not match your Combo. Nothing was signed: ask for a new one.',
      ),
    );
  }
}

/** Refuses typed data that moves anything but what is on screen, or for another account. */
export function assertComboQuote(typedData: TypedDataRecord, account: ComboAccount, terms: ComboTerms): void {
  const order = signedOrderOf(typedData);
  const isAsShown =
    order !== undefined &&
    sameEvmAddress(readText(order.maker), account.makerAddress) &&
    // A deposit wallet signs as itself, by the hand of its owner.
    [account.signerAddress, account.makerAddress].some((one) =>
      sameEvmAddress(readText(order.signer), one),
    ) &&
    String(order.makerAmount) === terms.gives &&
    String(order.takerAmount) === terms.gets &&
    String(order.side) === (terms.direction === 'BUY' ? '0' : '1');
  if (!isAsShown) throw new ComboQuoteMismatchError();
}

/** A deposit wallet signs the order inside an envelope; any other wallet signs it as it is. */
function signedOrderOf({ primaryType, message }: TypedDataRecord): UnknownRecord | undefined {
  if (primaryType === 'Order') return message;
  return primaryType === 'TypedDataSign' && isRecord(message?.contents) ? message.contents : undefined;
}
