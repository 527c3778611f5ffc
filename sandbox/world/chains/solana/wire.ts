import { base58 } from '@scure/base';

/** An instruction as the chain runs it: a program, the accounts it may touch, and its data. */
export interface Instruction {
  program: string;
  accounts: string[];
  data: Uint8Array;
}

export interface SolanaTransaction {
  /** The fee payer's signature, by which everybody knows the transaction. */
  id: string;
  signatures: Uint8Array[];
  /** What the signers sign. */
  message: Uint8Array;
  /** Every account named in it. The first pays the fee. */
  keys: string[];
  signers: ReadonlySet<string>;
  writable: ReadonlySet<string>;
  blockhash: string;
  instructions: Instruction[];
}

/** Bytes that are no transaction, and so are refused before anything is looked up. */
export class MalformedTransaction extends Error {}

class Reader {
  private readonly bytes: Uint8Array;
  private at = 0;

  constructor(bytes: Uint8Array) {
    this.bytes = bytes;
  }

  get isDone(): boolean {
    return this.at === this.bytes.length;
  }

  take(length: number): Uint8Array {
    const taken = this.bytes.slice(this.at, this.at + length);
    if (taken.length < length) throw new MalformedTransaction('unexpected end of input');
    this.at += length;
    return taken;
  }

  byte(): number {
    return this.take(1)[0] ?? 0;
  }

  peek(): number {
    return this.bytes[this.at] ?? 0;
  }

  /** Lengths are written in groups of seven bits. */
  length(): number {
    let value = 0;
    for (let shift = 0; shift < 21; shift += 7) {
      const byte = this.byte();
      value |= (byte & 0x7f) << shift;
      if (byte < 0x80) return value;
    }
    throw new MalformedTransaction('invalid length');
  }

  list<Item>(read: () => Item): Item[] {
    return Array.from({ length: this.length() }, read);
  }

  rest(): Uint8Array {
    return this.bytes.slice(this.at);
  }
}

export function readTransaction(bytes: Uint8Array): SolanaTransaction {
  const reader = new Reader(bytes);
  const signatures = reader.list(() => reader.take(64));
  const message = reader.rest();
  const read = readMessage(message);
  if (signatures.length !== read.signers.size) {
    throw new MalformedTransaction('the number of signatures does not match the message');
  }
  return { ...read, id: base58.encode(signatures[0] ?? new Uint8Array(64)), signatures, message };
}

export type SolanaMessage = Omit<SolanaTransaction, 'id' | 'signatures' | 'message'>;

/** Both forms of message: the legacy one, and version 0 without address tables (there are none here). */
export function readMessage(bytes: Uint8Array): SolanaMessage {
  const reader = new Reader(bytes);
  const isVersioned = reader.peek() >= 0x80;
  if (isVersioned && reader.byte() !== 0x80) throw new MalformedTransaction('unsupported version');
  const [required, readonlySigned, readonlyUnsigned] = [reader.byte(), reader.byte(), reader.byte()];
  const keys = reader.list(() => base58.encode(reader.take(32)));
  const blockhash = base58.encode(reader.take(32));
  const keyAt = (index: number) => {
    const key = keys[index];
    if (key === undefined) throw new MalformedTransaction('account index out of range');
    return key;
  };
  const instructions = reader.list(() => ({
    program: keyAt(reader.byte()),
    accounts: reader.list(() => keyAt(reader.byte())),
    data: reader.take(reader.length()),
  }));
  if (isVersioned && reader.length() > 0) throw new MalformedTransaction('unknown address lookup table');
  if (!reader.isDone) throw new MalformedTransaction('trailing bytes');
  if (required === 0 || required > keys.length) throw new MalformedTransaction('no fee payer');
  const isWritable = (_: string, index: number) =>
    index < required ? index < required - readonlySigned : index < keys.length - readonlyUnsigned;
  return {
    keys,
    signers: new Set(keys.slice(0, required)),
    writable: new Set(keys.filter(isWritable)),
    blockhash,
    instructions,
  };
}
