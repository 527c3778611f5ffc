import * as v from 'valibot';
import { isRecord, readText } from '@/core/records';
import { anyRecord, maybe } from '@/core/schemas';
import type { RelayStepItem } from '../relaySteps';

/** A text, or since version 3 of Relay's quotes a record that holds it. */
export const DepositAddress = v.pipe(v.unknown(), v.transform(readDepositAddress));

function readDepositAddress(value: unknown): string | undefined {
  if (!isRecord(value)) return readText(value);
  const { address } = value;
  if (readText(address)) return readText(address);
  const [only, ...others] = Object.values(value).filter((one) => /^0x[\da-f]{40}$/i.test(String(one)));
  return others.length === 0 ? readText(only) : undefined;
}

const Step = v.object({
  id: maybe(v.string()),
  /** Relay's name for the whole transfer, under which it tells its status. */
  requestId: maybe(v.string()),
  depositAddress: v.optional(DepositAddress),
  items: v.nullish(v.array(anyRecord<RelayStepItem>())),
  data: v.optional(v.unknown()),
});

/** The steps of a quote. Up to version 2 each has a list of items; since version 3 each is one itself. */
export const RelaySteps = v.array(
  v.pipe(
    Step,
    v.transform(({ items, data, ...step }) => ({
      ...step,
      items: items ?? (data ? [{ data } as RelayStepItem] : []),
    })),
  ),
);
