/** What a contract call does to somebody's tokens. Addresses are in lower case. */
export type TokenCall =
  | { does: 'transfer'; to: string; amount: bigint }
  | { does: 'transferFrom'; from: string; to: string; amount: bigint }
  | { does: 'approve'; spender: string; amount: bigint }
  | { does: 'setApprovalForAll'; operator: string; approved: boolean };

/**
 * Keyed by the 4-byte selector that opens the call data. The number of words fixes the exact
 * length of each call.
 */
const KINDS = {
  '0xa9059cbb': { does: 'transfer', words: 2 },
  '0x23b872dd': { does: 'transferFrom', words: 3 },
  '0x095ea7b3': { does: 'approve', words: 2 },
  '0xa22cb465': { does: 'setApprovalForAll', words: 2 },
} as const;

/**
 * Hex digits in one 32-byte word.
 */
const WORD = 64;

/** Undefined for any other call, and for one that is longer, shorter or otherwise not exactly such a call. */
export function readTokenCall(data: string): TokenCall | undefined {
  const text = data.toLowerCase();
  const kind = KINDS[text.slice(0, 10) as keyof typeof KINDS];
  // Ten characters are 0x and the selector, so a transfer has 10 + 2 * 64 = 138 and a transferFrom
  // 202. Trailing data makes the call unknown.
  if (!kind || !/^0x[\da-f]*$/.test(text) || text.length !== 10 + kind.words * WORD) return undefined;
  const words = Array.from({ length: kind.words }, (_, index) =>
    text.slice(10 + index * WORD).slice(0, WORD),
  );
  const [first = '', second = '', third = ''] = words;
  // An address fills the last 40 digits of its word. Any other digit than 0 among the first 24
  // makes the word no address.
  const address = (word: string) => (/^0{24}/.test(word) ? `0x${word.slice(24)}` : undefined);
  const number = (word: string) => BigInt(`0x${word}`);
  const one = address(first);
  if (one === undefined) return undefined;
  switch (kind.does) {
    case 'transfer':
      return { does: 'transfer', to: one, amount: number(second) };
    case 'approve':
      return { does: 'approve', spender: one, amount: number(second) };
    case 'setApprovalForAll':
      // A bool is encoded as 0 or 1; a larger number is not read as true.
      return number(second) > 1n
        ? undefined
        : { does: 'setApprovalForAll', operator: one, approved: number(second) === 1n };
    case 'transferFrom': {
      const to = address(second);
      return to === undefined ? undefined : { does: 'transferFrom', from: one, to, amount: number(third) };
    }
  }
}
