import { concatHex, encodeFunctionData, encodePacked, type Hex, hashTypedData, parseAbi, size } from 'viem';

/** A transaction of a wallet of the older kind, a Safe. Its owner signs the hash of it as a message. */

/** A call that a wallet on the venue makes. */
export interface VenueCall {
  target: Hex;
  value: string;
  data: Hex;
}

const NOBODY = `0x${'0'.repeat(40)}`;
/** Makes several calls in the name of the Safe that runs its code. */
const MULTI_SEND = '0xA238CBeb142c10Ef7Ad8442C6D1f9E89e07e7761';
const MULTI_SEND_ABI = parseAbi(['function multiSend(bytes transactions) payable']);

const SAFE_TX = parseFields(
  'address to, uint256 value, bytes data, uint8 operation, uint256 safeTxGas, uint256 baseGas, uint256 gasPrice, address gasToken, address refundReceiver, uint256 nonce',
);

function parseFields(text: string): { name: string; type: string }[] {
  return text.split(', ').map((field) => {
    const [type = '', name = ''] = field.split(' ');
    return { name, type };
  });
}

export function safeTransactionOf(calls: readonly VenueCall[], nonce: number) {
  const [first, ...more] = calls;
  const isSingle = first !== undefined && more.length === 0;
  const packed = calls.map(({ target, value, data }) =>
    encodePacked(
      ['uint8', 'address', 'uint256', 'uint256', 'bytes'],
      [0, target, BigInt(value), BigInt(size(data)), data],
    ),
  );
  return {
    to: isSingle ? first.target : MULTI_SEND,
    value: isSingle ? first.value : '0',
    data: isSingle ? first.data : encodeFunctionData({ abi: MULTI_SEND_ABI, args: [concatHex(packed)] }),
    operation: isSingle ? 0 : 1,
    safeTxGas: '0',
    baseGas: '0',
    gasPrice: '0',
    gasToken: NOBODY,
    refundReceiver: NOBODY,
    nonce,
  };
}

export type SafeTransaction = ReturnType<typeof safeTransactionOf>;

export const hashSafeTransaction = (safe: Hex, message: SafeTransaction): Hex =>
  hashTypedData({
    domain: { chainId: 137, verifyingContract: safe },
    types: { SafeTx: SAFE_TX },
    primaryType: 'SafeTx',
    message,
  } as unknown as Parameters<typeof hashTypedData>[0]);

export const hashOfSafe = (safe: Hex, calls: readonly VenueCall[], nonce: number): Hex =>
  hashSafeTransaction(safe, safeTransactionOf(calls, nonce));
