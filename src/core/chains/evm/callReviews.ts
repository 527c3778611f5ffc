import type { EvmTransactionRequest } from '@/core/wallet/mpc/evm/transaction';
import { Review } from '@/core/wallet/signing/review';
import { sameEvmAddress } from '@/core/wallet/signing/sameEvmAddress';
import { parseQuantity, type Quantity } from './gasStrategy';
import { readTokenCall } from './readTokenCall';

/** What the wallet signs on an EVM chain. Its nonce, gas and fee are the sender's own business. */
export type EvmReview = Review<EvmTransactionRequest>;

interface Call {
  to: string;
  value?: Quantity;
  data?: string | null;
  /** Any chain, when nobody names one. */
  chainId?: number | null;
}

const readWei = (value: unknown): bigint => (value === '0x' ? 0n : (parseQuantity(value) ?? 0n));
const readData = (data: string | null | undefined): string => (data || '0x').toLowerCase();

/** Exactly this call, which has been looked at before. */
export const onlyCall = ({ to, value, data, chainId }: Call, subject = 'call'): EvmReview =>
  new Review(subject, (signed) => [
    !sameEvmAddress(signed.to, to) && `to ${signed.to} instead of ${to}`,
    readWei(signed.value) !== readWei(value) && `value ${signed.value} instead of ${value}`,
    readData(signed.data) !== readData(data) && `other data for ${to}`,
    Boolean(chainId) && signed.chainId !== chainId && `chain ${signed.chainId} instead of ${chainId}`,
  ]);

/** So much of a token for this recipient, in base units. */
export const onlyTokenTransfer = (token: string, recipient: string, amount: bigint): EvmReview =>
  new Review('token transfer', (signed) => {
    const call = readTokenCall(readData(signed.data));
    const isTransfer = call?.does === 'transfer';
    return [
      ...compareTokenCall(signed, token),
      !isTransfer && `${call?.does ?? 'a call'} instead of a transfer`,
      isTransfer && !sameEvmAddress(call.to, recipient) && `recipient ${call.to} instead of ${recipient}`,
      isTransfer && call.amount !== amount && `amount ${call.amount} instead of ${amount}`,
    ];
  });

/** The approval for a spender to take so much of a token, in base units. Without a spender, the chain's usual one. */
export const onlyApproval = (token: string, spender: string | null | undefined, amount: bigint): EvmReview =>
  new Review('token approval', (signed) => {
    const call = readTokenCall(readData(signed.data));
    const isApproval = call?.does === 'approve';
    return [
      ...compareTokenCall(signed, token),
      !isApproval && `${call?.does ?? 'a call'} instead of an approval`,
      isApproval &&
        spender &&
        !sameEvmAddress(call.spender, spender) &&
        `spender ${call.spender} instead of ${spender}`,
      isApproval && call.amount > amount && `allowance ${call.amount} instead of ${amount}`,
    ];
  });

/** Calls of tokens carry no coins. */
const compareTokenCall = ({ to, value }: EvmTransactionRequest, token: string) => [
  !sameEvmAddress(to, token) && `token ${to} instead of ${token}`,
  readWei(value) > 0n && `${value} wei with it`,
];
