import * as v from 'valibot';
import { INTERVALS } from '../../world/hyperliquid/candles.ts';
import { DEXES } from '../../world/hyperliquid/markets.ts';

/** Fields that requests of every kind share. */

export const Whole = v.pipe(v.number(), v.safeInteger(), v.minValue(0));

const hex = (digits: number) => v.pipe(v.string(), v.regex(new RegExp(`^0x[0-9a-f]{${digits}}$`, 'i')));

/** As it was written, for where the very text is signed. */
export const AnyCaseAddress = hex(40);
export const Address = v.pipe(AnyCaseAddress, v.toLowerCase());
export const ClientOrderId = v.pipe(hex(32), v.toLowerCase());
export const OrderId = v.union([Whole, ClientOrderId]);

export const OfUser = v.object({ user: Address });
export const OnDex = v.object({ dex: v.optional(v.picklist(DEXES), '') });
export const Typed = v.looseObject({ type: v.string() });

/** One of the table's keys. */
export const keyIn = <Table extends object>(table: Table) =>
  v.picklist(Object.keys(table) as (keyof Table & string)[]);

export const CandleInterval = keyIn(INTERVALS);
