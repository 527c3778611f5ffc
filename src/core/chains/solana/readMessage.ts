import { VersionedMessage } from '@solana/web3.js';

/** What a transaction has a program do. */
export interface SolanaInstruction {
  program: string | undefined;
  /**
   * An account out of an address table is undefined: only the chain knows which one it is. Signers are never in such a
   * table, nor is anything that is already named, so the wallet itself always stands here.
   */
  accounts: readonly (string | undefined)[];
  data: Uint8Array;
}

export interface SolanaMessage {
  feePayer: string | undefined;
  instructions: readonly SolanaInstruction[];
}

/** Reads the serialized message of a transaction, which is what its signers sign. */
export function readSolanaMessage(message: Uint8Array): SolanaMessage {
  const { staticAccountKeys, compiledInstructions } = VersionedMessage.deserialize(message);
  const keys = staticAccountKeys.map((key) => key.toBase58());
  return {
    feePayer: keys[0],
    instructions: compiledInstructions.map(({ programIdIndex, accountKeyIndexes, data }) => ({
      program: keys[programIdIndex],
      accounts: accountKeyIndexes.map((index) => keys[index]),
      data,
    })),
  };
}
