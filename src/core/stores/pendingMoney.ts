import { useSyncExternalStore } from 'react';
import * as v from 'valibot';
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { parseJson } from '@/core/records';
import { withCrossTabLock } from '@/platform/browserTabs';
import { createListeners } from '@/platform/listeners';
import { SerialQueue } from '@/platform/SerialQueue';
import { deviceHome } from './homes';

/**
 * The home of money on its way: attempts, idempotency keys, transfers not yet confirmed. A record outlives sign-out,
 * because its owner must find it again before paying twice. Unlike in the other homes, failures reach the caller:
 * write first, and send nothing when that throws.
 */
interface PendingMoneyOptions<Value, Account> {
  /** For reports, which must not hold the key: it names a person. */
  name: string;
  /** The storage key of an account's record. Note the account before the first wait, and keep using that one. */
  key(account: Account): string;
  schema: v.GenericSchema<unknown, Value>;
  /**
   * What a damaged record reads as, after it has been reported. Give it only where something else prevents paying
   * twice. Without it, reading throws `UnreadableRecordError`.
   */
  whenDamaged?: NoInfer<Value>;
}

export class UnreadableRecordError extends Error {
  override name = 'UnreadableRecordError';
  constructor(record: string) {
    super(`Unreadable record: ${record}`);
  }
}

/** Undefined stands for "nothing is stored", both ways. */
type Change<Value> = (stored: Value | undefined) => Value | undefined;

/** In the asynchronous store. Changes run one at a time, across browser tabs too. */
export function createPendingMoneyStore<Value, Account = string>(
  options: PendingMoneyOptions<Value, Account>,
) {
  const storage = deviceHome.async;
  const queue = new SerialQueue();
  const locked = (task: () => Promise<void>) => queue.run(() => withCrossTabLock(options.name, task));
  const read = async (account: Account) => decode(await storage.getItem(options.key(account)), options);
  const save = (account: Account, value: Value | undefined) =>
    value === undefined
      ? storage.removeItem(options.key(account))
      : storage.setItem(options.key(account), JSON.stringify(value));
  return {
    read,
    write: (account: Account, value: Value) => locked(() => save(account, value)),
    remove: (account: Account) => locked(() => save(account, undefined)),
    /** Fails, and changes nothing, when the record cannot be read. */
    update: (account: Account, change: Change<Value>) =>
      locked(async () => save(account, change(await read(account)))),
  };
}

/** The same in the synchronous store. */
export function createFastPendingMoneyStore<Value, Account = string>(
  options: PendingMoneyOptions<Value, Account>,
) {
  const storage = deviceHome.fast;
  const changes = createListeners();
  const readText = (account: Account) => storage.getItem(options.key(account));
  const read = (account: Account) => decode(readText(account), options);
  function save(account: Account, value: Value | undefined): void {
    if (value === undefined) storage.removeItem(options.key(account));
    else storage.setItem(options.key(account), JSON.stringify(value));
    changes.emit();
  }
  return {
    read,
    /** For screens, which then follow every change. What a screen gets by `read`, the compiler may keep for ever. */
    useStored: (account: Account): Value | undefined =>
      decode(
        useSyncExternalStore(changes.subscribe, () => readText(account)),
        options,
      ),
    write: (account: Account, value: Value) => save(account, value),
    remove: (account: Account) => save(account, undefined),
    update: (account: Account, change: Change<Value>) => save(account, change(read(account))),
  };
}

function decode<Value, Account>(
  text: string | null,
  { name, schema, whenDamaged }: PendingMoneyOptions<Value, Account>,
): Value | undefined {
  if (!text) return undefined;
  const json = parseJson(text);
  const read = json === undefined ? undefined : v.safeParse(schema, json);
  if (read?.success) return read.output;
  const error = new UnreadableRecordError(name);
  captureHandledError(error, { location: 'pendingMoney.read', deduplicate: true });
  if (whenDamaged === undefined) throw error;
  return whenDamaged;
}
