/*
 * Turns whatever a wallet, node or contract threw into one of a fixed set of entries, each with a
 * code, a sentence for the person and a retry hint. An error object is searched by its revert
 * reason, then by its code, then by its message; a bare string goes straight to the wording
 * patterns. The entries are shared constants, but their sentences are translated at the moment
 * they are read.
 */
import { isRecord } from '@/core/records';
import { translate } from '@/core/translate';

/** An error of a chain or a wallet, in words for a person. */
export interface BlockchainErrorInfo {
  message: string;
  /** "UNKNOWN" when nothing matched. */
  code: string;
  recoverable: boolean;
}

/**
 * The getter runs `tell` on each read. The constants below are created once, when the module
 * loads, so a plain string here would stay in the language of that moment. Spreading an entry into
 * a new object would freeze its text in the same way.
 */
const known = (code: string, tell: () => string, recoverable = true): BlockchainErrorInfo => ({
  get message() {
    return tell();
  },
  code,
  recoverable,
});

const UNKNOWN = known('UNKNOWN', () =>
  translate('common.unknownError', 'Something went wrong. Please try again.'),
);
const DECLINED = known('ACTION_REJECTED', () =>
  translate('trade.chainError.declined', 'The request was cancelled.'),
);
/**
 * Together with NO_TOKENS the one entry marked as not recoverable; the others take the default of
 * `known`.
 */
const NO_GAS = known(
  'INSUFFICIENT_FUNDS',
  () => translate('trade.chainError.noGas', 'Not enough funds to pay the network fee.'),
  false,
);
const NO_TOKENS = known(
  'INSUFFICIENT_BALANCE',
  () => translate('trade.chainError.noTokens', 'Your balance is too low for this.'),
  false,
);
const NO_ALLOWANCE = known('INSUFFICIENT_ALLOWANCE', () =>
  translate('trade.chainError.noAllowance', 'This needs an approval first.'),
);
const NOT_RESOLVED = known('NOT_RESOLVED', () =>
  translate('trade.chainError.notResolved', 'This market has not been settled yet.'),
);
const STALE_NONCE = known('NONCE_EXPIRED', () =>
  translate('trade.chainError.staleNonce', 'Another transaction came first. Check your activity.'),
);
const UNDERPRICED = known('REPLACEMENT_UNDERPRICED', () =>
  translate('trade.chainError.underpriced', 'An earlier transaction is still pending.'),
);
const REVERTED = known('CALL_EXCEPTION', () =>
  translate('trade.chainError.reverted', 'The network refused this transaction.'),
);
// The chain lowers the minimum from time to time.
const TOO_LITTLE_LEFT = known('INSUFFICIENT_FUNDS_FOR_RENT', () =>
  translate(
    'trade.chainError.rent',
    'On Solana, a wallet holds a small minimum of SOL or nothing at all. Change the amount so that yours and the recipient’s both do.',
  ),
);
const PRICE_MOVED = known('SLIPPAGE', () =>
  translate('relay.priceChanged', 'The price has changed. Check it and confirm again.'),
);
const UNREACHABLE = known('NETWORK_ERROR', () =>
  translate('trade.chainError.unreachable', 'The network could not be reached. Check your connection.'),
);
/**
 * No wording pattern leads here, so a timeout is recognised by its code alone.
 */
const TIMED_OUT = known('TIMEOUT', () =>
  translate('trade.chainError.timedOut', 'No answer came in time. Check your activity before trying again.'),
);

/**
 * Keys are strings, so the number 4001 and the text "4001" find the same entry. A Map has no
 * inherited keys: the code "constructor" finds nothing, where a plain object would return a
 * function.
 */
const BY_CODE = new Map<string, BlockchainErrorInfo>([
  ...[DECLINED, NO_GAS, STALE_NONCE, UNDERPRICED, PRICE_MOVED, REVERTED, UNREACHABLE, TIMED_OUT].map(
    (entry) => [entry.code, entry] as const,
  ),
  ['UNPREDICTABLE_GAS_LIMIT', REVERTED],
  // A wallet's and a node's numbers for the same.
  ['4001', DECLINED],
  ['3', REVERTED],
]);

// Only the wording of nodes, contracts and wallets: the app's own messages pass through here too and must stay.
// A revert comes last, because its reason says more.
const BY_PATTERN: readonly [RegExp, BlockchainErrorInfo][] = [
  [/user (rejected|denied)/i, DECLINED],
  [/insufficient funds for (gas|intrinsic)/i, NO_GAS],
  [/insufficient funds for rent/i, TOO_LITTLE_LEFT],
  [/slippage tolerance exceeded|exceeds desired slippage/i, PRICE_MOVED],
  [/transfer amount exceeds balance/i, NO_TOKENS],
  [/exceeds allowance|erc20: insufficient allowance/i, NO_ALLOWANCE],
  [/result for condition not received/i, NOT_RESOLVED],
  [/nonce too low|nonce has already been used/i, STALE_NONCE],
  [/transaction underpriced|active action exists|has in-flight action/i, UNDERPRICED],
  [/network request failed|failed to fetch$|http request failed/i, UNREACHABLE],
  [/execution reverted/i, REVERTED],
];

/**
 * The first match in list order wins. "execution reverted: ERC20: transfer amount exceeds balance"
 * fits two patterns and gives INSUFFICIENT_BALANCE, because that one stands before the revert.
 */
const byPattern = (text: string | undefined) =>
  text ? BY_PATTERN.find(([pattern]) => pattern.test(text))?.[1] : undefined;

const firstText = (...values: unknown[]) => values.find((value) => typeof value === 'string');

export function parseBlockchainError(error: unknown): BlockchainErrorInfo {
  // Null becomes the text "null", which fits no pattern and ends as UNKNOWN.
  if (!isRecord(error)) return byPattern(String(error)) ?? UNKNOWN;
  const { code, revert } = error;
  const reason = firstText(
    error.reason,
    isRecord(error.error) && error.error.reason,
    isRecord(revert) && Array.isArray(revert.args) && revert.args[0],
  );
  // The reason goes before the code because it is more exact: CALL_EXCEPTION with the reason
  // "result for condition not received yet" gives NOT_RESOLVED, not the general revert.
  return (
    byPattern(reason) ??
    (typeof code === 'string' || typeof code === 'number' ? BY_CODE.get(String(code)) : undefined) ??
    byPattern(firstText(error.message, error.shortMessage)) ??
    UNKNOWN
  );
}

/** A chain's wording is put plainly; any other text is taken to be meant for the person. */
export function getBlockchainErrorMessage(text: string): string {
  // A text of nothing but spaces trims to an empty string and falls back to the unknown-error
  // sentence.
  return byPattern(text)?.message ?? (text.trim() || UNKNOWN.message);
}
