import * as v from 'valibot';
import { AnyText, FilledText, Flag, knownItems, maybe, validItems } from '@/core/schemas';
import { DEPOSIT_CHOICES } from '@/core/sdk/funding/depositIntent';

const MaybeText = maybe(v.string());

const Network = v.object({
  /** Unique within its option. */
  key: FilledText,
  name: FilledText,
  chainId: FilledText,
  provider: AnyText,
  /** Without a known one, no address of the network can be verified. */
  addressFamily: maybe(v.picklist(DEPOSIT_CHOICES.originAddressFamily)),
  decimals: v.pipe(v.number(), v.integer(), v.minValue(0)),
  /** Absent for the chain's own coin. */
  tokenContract: MaybeText,
  /** An address is given out for one exact amount only. */
  requiresAmount: Flag,
  minAmountUsd: MaybeText,
  maxAmountUsd: MaybeText,
});

const Option = v.pipe(
  v.object({
    id: FilledText,
    destination: v.picklist(DEPOSIT_CHOICES.destination),
    kind: v.picklist(DEPOSIT_CHOICES.assetKind),
    symbol: FilledText,
    name: MaybeText,
    logoUri: MaybeText,
    networks: validItems(Network),
  }),
  v.transform((option) => ({ ...option, name: option.name || option.symbol })),
);

/** One way to send an asset. */
export type DepositNetwork = v.InferOutput<typeof Network>;
/** An asset that can be added to one of the person's balances. */
export type DepositOption = v.InferOutput<typeof Option>;
export type DepositDestination = DepositOption['destination'];
export type DepositAddressFamily = NonNullable<DepositNetwork['addressFamily']>;

const Answer = v.object({ options: v.nullish(knownItems(Option), []) });

export const readDepositOptions = (answer: unknown): { options: DepositOption[] } => v.parse(Answer, answer);
