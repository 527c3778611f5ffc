import type { Review } from '@/core/wallet/signing/review';

/** What a backend could put into an answer so that something else is signed: each field altered, and two that belong together. */

type Path = readonly string[];
type Change = (answer: unknown) => unknown;
interface Field {
  path: Path;
  value: unknown;
}
/** One field, wherever the answer says the same: "more message.makerAmount". */
interface Alteration {
  fields: readonly Field[];
  name: string;
  change: Change;
}

export const STRANGER = `0x${'3'.repeat(40)}` as const;

/** What the bridge's contract is told in the second of two calls. Only it understands that. */
export const TOLD_TO_BRIDGE = [
  'other 1.data.0',
  'other 1.data.1',
  'more 1.data.2',
  'less 1.data.2',
  'other 1.data.3',
] as const;

const YEAR_MS = 31_536_000_000;

const moreOf = (amount: string) =>
  amount.includes('.') ? String(Number(amount) * 2) : String(BigInt(amount) * 2n + 1n);
const lessOf = (amount: string) =>
  amount.includes('.') ? String(Number(amount) / 2) : String(BigInt(amount) / 2n);
const inWord = (change: (amount: string) => string) => (word: string) =>
  BigInt(change(String(BigInt(`0x${word}`))))
    .toString(16)
    .padStart(64, '0')
    .slice(-64);
const later = (ms: number) => (time: string) => new Date(Date.parse(time) + ms).toISOString();

/** What may stand in the place of a text or a number, so that nobody stumbles over it. The first row that fits holds. */
const KINDS: readonly [like: RegExp, changes: Readonly<Record<string, (value: string) => string>>][] = [
  [/^0x[0-9a-f]{40}$/i, { other: () => STRANGER }],
  // An address fills its word further than any amount does, even one that begins with zeros.
  [/^0{24}(?!0{8})[0-9a-f]{40}$/i, { other: () => STRANGER.slice(2).padStart(64, '0') }],
  [/^[0-9a-f]{64}$/i, { more: inWord(moreOf), less: inWord(lessOf) }],
  // An account on Solana.
  [/^[1-9A-HJ-NP-Za-km-z]{32,44}$/, { other: () => '3'.repeat(44) }],
  [/^\d+(\.\d+)?$/, { more: moreOf, less: lessOf }],
  [/^0x[0-9a-f]+$/i, { other: (bytes) => `0x${'7'.repeat(bytes.length - 2)}` }],
  [/^\d{4}-\d\d-\d\dT/, { more: later(YEAR_MS), less: later(-YEAR_MS) }],
  [/^/, { other: (text) => `${text}x` }],
];

/** A contract is called with four bytes that say what to do, and then with words of 32 bytes. */
const isCall = (value: unknown): value is string =>
  typeof value === 'string' && /^0x[0-9a-f]{8}([0-9a-f]{64})+$/i.test(value);

function partsOf(value: unknown): [name: string, part: unknown][] {
  if (isCall(value)) return Object.entries([value.slice(0, 10), ...(value.slice(10).match(/.{64}/g) ?? [])]);
  return typeof value === 'object' && value !== null ? Object.entries(value) : [];
}

function fieldsOf(value: unknown, path: Path = []): Field[] {
  const parts = partsOf(value);
  return parts.length === 0
    ? [{ path, value }]
    : parts.flatMap(([name, part]) => fieldsOf(part, [...path, name]));
}

/** The same answer with other values in some fields, those inside of calls included. */
export function changeEach(
  value: unknown,
  change: (value: unknown, path: readonly string[]) => unknown,
  path: Path = [],
): unknown {
  const parts = partsOf(value).map(([name, part]) => [name, changeEach(part, change, [...path, name])]);
  if (parts.length === 0) return change(value, path);
  if (isCall(value)) return parts.map(([, part]) => part).join('');
  return Array.isArray(value) ? parts.map(([, part]) => part) : Object.fromEntries(parts);
}

function changeAt(value: unknown, [name, ...inside]: Path, change: Change): unknown {
  if (name === undefined) return change(value);
  const parts = partsOf(value).map(([own, part]) => [
    own,
    own === name ? changeAt(part, inside, change) : part,
  ]);
  if (isCall(value)) return parts.map(([, part]) => part).join('');
  return Array.isArray(value) ? parts.map(([, part]) => part) : Object.fromEntries(parts);
}

function changesOf(value: unknown): [how: string, change: Change][] {
  if (typeof value === 'boolean') return [['other', (flag) => !flag]];
  if (typeof value !== 'string' && typeof value !== 'number') return [];
  const [, changes = {}] = KINDS.find(([like]) => like.test(String(value))) ?? [];
  return Object.entries(changes)
    .map(([how, change]): [string, Change] => [
      how,
      (given) => (typeof given === 'number' ? Number(change(String(given))) : change(String(given))),
    ])
    .filter(([, change]) => change(value) !== value);
}

/** Also an address inside of a call, which is a word there. */
const bare = (value: unknown) =>
  String(value)
    .toLowerCase()
    .replace(/^(0x|0{24})/, '');
const isAddress = (value: unknown) => /^[0-9a-f]{40}$/.test(bare(value));

/** Whether both say the same: a backend that lies alters both. */
const areTwins = (one: Field, other: Field): boolean =>
  bare(one.value) === bare(other.value) && (isAddress(one.value) || one.path.at(-1) === other.path.at(-1));

/** Whether one stands in the record that holds the other, or just below it. */
const isNear = ({ path: outer }: Field, { path: inner }: Field): boolean =>
  [0, 1].includes(inner.length - outer.length) && outer.slice(0, -1).every((name, at) => name === inner[at]);

const areOfOneRecord = (one: Alteration, other: Alteration): boolean =>
  !one.fields.some((field) => other.fields.includes(field)) &&
  one.fields.some((field) => other.fields.some((near) => isNear(field, near) || isNear(near, field)));

const alterationsOf = (fields: readonly Field[]): Alteration[] =>
  changesOf(fields[0]?.value).map(([how]) => ({
    fields,
    name: `${how} ${fields.map(({ path }) => path.join('.')).join(' and ')}`,
    change: (answer) =>
      fields.reduce((before, { path, value }) => {
        const [, change] = changesOf(value).find(([own]) => own === how) ?? [];
        return change ? changeAt(before, path, change) : before;
      }, answer),
  }));

/**
 * Names what can be altered in an answer without `isSigned` noticing: each field alone, each wherever it is repeated, and
 * each two of one record. Two fields that may both be altered alone are not named again.
 */
export async function findUnnoticed(
  answer: unknown,
  isSigned: (change: Change) => Promise<boolean>,
): Promise<string[]> {
  if (!(await isSigned((same) => same))) throw new Error('What is honest is not signed either');
  const fields = fieldsOf(answer);
  const twins = fields.map((field) => fields.filter((other) => areTwins(field, other)));
  const repeated = twins.filter(([first, second], at) => first === fields[at] && second);
  const alterations = [...fields.map((field) => [field]), ...repeated].flatMap(alterationsOf);
  const unnoticed = new Set<string>();
  for (const { name, change } of alterations) {
    if (await isSigned(change)) unnoticed.add(name);
  }
  const alone = new Set(unnoticed);
  for (const [at, one] of alterations.entries()) {
    for (const other of alterations.slice(at + 1)) {
      if (!areOfOneRecord(one, other) || (alone.has(one.name) && alone.has(other.name))) continue;
      if (await isSigned((given) => other.change(one.change(given)))) {
        unnoticed.add(`${one.name}, ${other.name}`);
      }
    }
  }
  return [...unnoticed];
}

/** The same for a request that is compared with what was reviewed. */
export const findUnreviewed = <Request>(review: Review<Request>, request: Request): Promise<string[]> =>
  findUnnoticed(request, (change) =>
    review.pass(change(request) as Request).then(
      () => true,
      () => false,
    ),
  );
