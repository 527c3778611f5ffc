import { concatBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { base58 } from '@scure/base';
import { MEMO_PROGRAM } from './programs.ts';

/** Writes Solana transactions, as wallets are given them to sign. */

interface AccountUse {
  address: string;
  isSigner?: boolean;
  isWritable?: boolean;
}

export interface InstructionToWrite {
  program: string;
  accounts: readonly AccountUse[];
  data: Uint8Array;
}

/** A whole number in little-endian bytes. */
export const numberBytes = (value: bigint | number, length: number): Uint8Array =>
  Uint8Array.from({ length }, (_, index) => Number((BigInt(value) >> BigInt(8 * index)) & 255n));

/** Signed by whom it is about. */
export const memo = (text: string, address: string): InstructionToWrite => ({
  program: MEMO_PROGRAM,
  accounts: [{ address, isSigner: true }],
  data: utf8ToBytes(text),
});

/** A version 0 transaction, with room for the signatures of everybody who has to sign. */
export function writeTransaction(
  payer: string,
  blockhash: string,
  instructions: readonly InstructionToWrite[],
): Uint8Array {
  const uses = new Map<string, { isSigner: boolean; isWritable: boolean }>();
  const note = ({ address, isSigner = false, isWritable = false }: AccountUse) => {
    const before = uses.get(address);
    uses.set(address, {
      isSigner: isSigner || Boolean(before?.isSigner),
      isWritable: isWritable || Boolean(before?.isWritable),
    });
  };
  note({ address: payer, isSigner: true, isWritable: true });
  for (const { accounts } of instructions) for (const account of accounts) note(account);
  for (const { program } of instructions) note({ address: program });

  // Signers first, and among them and the others those that may change.
  const accounts = [...uses].map(([address, use]) => ({ address, ...use }));
  const group = (isSigner: boolean, isWritable: boolean) =>
    accounts.filter((one) => one.isSigner === isSigner && one.isWritable === isWritable);
  const groups = [group(true, true), group(true, false), group(false, true), group(false, false)] as const;
  const keys = groups.flat().map(({ address }) => address);
  const signers = groups[0].length + groups[1].length;
  const message = concatBytes(
    Uint8Array.of(0x80, signers, groups[1].length, groups[3].length),
    list(keys.map((key) => base58.decode(key))),
    base58.decode(blockhash),
    list(
      instructions.map(({ program, accounts: used, data }) =>
        concatBytes(
          Uint8Array.of(keys.indexOf(program)),
          list(used.map(({ address }) => Uint8Array.of(keys.indexOf(address)))),
          length(data.length),
          data,
        ),
      ),
    ),
    length(0),
  );
  return concatBytes(length(signers), new Uint8Array(64 * signers), message);
}

const list = (items: readonly Uint8Array[]) => concatBytes(length(items.length), ...items);

/** Seven bits to a byte; the eighth says that more follow. */
function length(value: number): Uint8Array {
  return value < 0x80 ? Uint8Array.of(value) : Uint8Array.of((value & 0x7f) | 0x80, ...length(value >> 7));
}
