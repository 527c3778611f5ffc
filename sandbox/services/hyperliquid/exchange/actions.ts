import * as v from 'valibot';
import { DECIMAL_TEXT, text, units } from '../../../world/hyperliquid/amounts.ts';
import { DEXES } from '../../../world/hyperliquid/markets.ts';
import { Address, AnyCaseAddress, ClientOrderId, OrderId, Whole } from '../wire.ts';

/**
 * The actions as the exchange reads them. Reading puts the fields into the order in which they stand here and
 * writes numbers and addresses in their one form, and that is what gets hashed: do not reorder anything.
 */

const Amount = v.pipe(v.string(), v.regex(DECIMAL_TEXT));
const Decimal = v.pipe(
  Amount,
  v.transform((written) => text(units(written))),
);

const WireOrder = v.object({
  a: Whole,
  b: v.boolean(),
  p: Decimal,
  s: Decimal,
  r: v.boolean(),
  t: v.union([
    v.object({ limit: v.object({ tif: v.picklist(['Gtc', 'Ioc', 'Alo', 'FrontendMarket']) }) }),
    v.object({
      trigger: v.object({ isMarket: v.boolean(), triggerPx: Decimal, tpsl: v.picklist(['tp', 'sl']) }),
    }),
  ]),
  c: v.optional(ClientOrderId),
});

const TradingAction = v.variant('type', [
  v.object({
    type: v.literal('order'),
    orders: v.array(WireOrder),
    grouping: v.picklist(['na', 'normalTpsl', 'positionTpsl']),
    builder: v.optional(v.object({ b: Address, f: Whole })),
  }),
  v.object({ type: v.literal('cancel'), cancels: v.array(v.object({ a: Whole, o: Whole })) }),
  v.object({ type: v.literal('modify'), oid: OrderId, order: WireOrder }),
  v.object({ type: v.literal('updateLeverage'), asset: Whole, isCross: v.boolean(), leverage: Whole }),
  v.object({ type: v.literal('setReferrer'), code: v.pipe(v.string(), v.nonEmpty(), v.maxLength(20)) }),
  v.object({ type: v.literal('agentSetAbstraction'), abstraction: v.picklist(['i', 'u', 'p']) }),
]);

const signedByOwner = <const Type extends string, Fields extends v.ObjectEntries>(
  type: Type,
  fields: Fields,
) =>
  v.object({
    type: v.literal(type),
    signatureChainId: v.pipe(v.string(), v.regex(/^0x[0-9a-f]{1,12}$/i)),
    hyperliquidChain: v.picklist(['Mainnet', 'Testnet']),
    ...fields,
  });

const Ledger = v.picklist(['spot', ...DEXES]);

const OwnerAction = v.variant('type', [
  signedByOwner('approveAgent', {
    agentAddress: Address,
    agentName: v.nullish(v.string(), ''),
    nonce: Whole,
  }),
  signedByOwner('approveBuilderFee', { maxFeeRate: v.string(), builder: Address, nonce: Whole }),
  signedByOwner('userDexAbstraction', { user: Address, enabled: v.boolean(), nonce: Whole }),
  signedByOwner('userSetAbstraction', {
    user: Address,
    abstraction: v.picklist(['disabled', 'unifiedAccount', 'portfolioMargin']),
    nonce: Whole,
  }),
  signedByOwner('usdClassTransfer', { amount: Amount, toPerp: v.boolean(), nonce: Whole }),
  signedByOwner('usdSend', { destination: AnyCaseAddress, amount: Amount, time: Whole }),
  signedByOwner('sendAsset', {
    destination: AnyCaseAddress,
    sourceDex: Ledger,
    destinationDex: Ledger,
    token: v.string(),
    amount: Amount,
    fromSubAccount: v.literal(''),
    nonce: Whole,
  }),
]);

const Word = v.pipe(v.string(), v.regex(/^0x[0-9a-f]{1,64}$/i));

export const Envelope = v.object({
  action: v.union([TradingAction, OwnerAction]),
  nonce: Whole,
  signature: v.object({ r: Word, s: Word, v: Whole }),
  expiresAfter: v.nullish(Whole),
  /** There are no vaults here. */
  vaultAddress: v.optional(v.null()),
});

export type Envelope = v.InferOutput<typeof Envelope>;
export type WireOrder = v.InferOutput<typeof WireOrder>;
export type TradingAction = v.InferOutput<typeof TradingAction>;
export type OwnerAction = v.InferOutput<typeof OwnerAction>;

export const isOwnerAction = (action: Envelope['action']): action is OwnerAction =>
  'hyperliquidChain' in action;
