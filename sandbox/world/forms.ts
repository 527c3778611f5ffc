import { chanceAt, hashText } from './noise.ts';

/** How much of what may be said in several forms is said in another one than usual. `FORMS=1` is all, `FORMS=0` none. */
let share = Number(process.env.FORMS || 0.1);

/** 0 lets the backend speak in one way, 1 in the other wherever there is one. */
export function setShareOfForms(next: number): void {
  share = next;
}

/** Another one in every run, or every few minutes. Whether a test passes must not hang on it. */
const PASSING = /[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}|\b1[6-9]\d{8}\b/gi;

/** Whether a record is among this share of all. It hangs on the record's id and the name alone, also in the next run. */
export const isAmong = (part: number, id: string, name: string): boolean =>
  chanceAt(hashText(`${id.replace(PASSING, '')} ${name}`), 0) < part;

/** Whether this is said of the record in another form than usual. Every address says it in the same one. */
export const isSaidOtherwise = (id: string, name: string): boolean => isAmong(share, id, `form of ${name}`);

/**
 * Their contract names the form of each field, and the app takes no other: it signs, pays or sends back what stands
 * there. `hip4` derives every id again from a number, and `first-prediction` is an offer of money.
 */
const FIXED_ADDRESSES = [
  ...['auth', 'v1/auth', 'v1/wallets', 'v1/recovery', 'relay', 'gasless', 'hyperliquid', 'swap', 'allowance'],
  ...['transactions', 'v1/funding', 'v1/hip4', 'v1/predictions/purchases', 'v1/predictions/first-prediction'],
  ...['admin/first-prediction', 'v2/evm-sponsorship', 'v2/solana-sponsorship', 'v2/operations'],
].map((path) => `/api/${path}`);

/** Of verdicts on rounds, only numbers count as numbers: bets are settled by them. */
const FIXED_MESSAGES = ['UPDOWN_RESOLVED'];

/** What is signed, and how it is paid. */
const FIXED_RECORDS = ['typedData', 'transaction', 'safeTransaction', 'calls', 'steps'];

/** Times, codes, versions, places in a list, and the unit in which an amount is counted. */
const FIXED_FIELDS =
  /(At|Ms|Time|Timestamp|Date|Seconds|Index|ChainId|Decimals|Version|Nonce|Type|Raw|Units)$|^(t|ts|time|timestamp|date|index|chainId|decimals|version|nonce|status|code|expiration|interval|sequence|revision|raw)$/;

const ID_FIELDS = ['id', 'conditionId', 'tokenId', 'assetKey', 'slug', 'walletAddress', 'address', 'symbol'];

/**
 * An answer of the backend, or a message on one of its sockets, as another of its servers may word it: figures as texts, ids
 * as numbers, and null for what a message leaves out.
 */
export function inOtherForms(path: string, answer: unknown): unknown {
  const isFixed = share === 0 || isFixedAt(path) || FIXED_MESSAGES.includes(String(Object(answer).type));
  return isFixed ? answer : restate(answer, '', '');
}

const isFixedAt = (path: string) => FIXED_ADDRESSES.some((fixed) => path.startsWith(fixed));

interface PlainAnswer {
  text: string | null;
  status: number;
}

/** Whoever has only to say that something is done can leave that to the status, with the same words or without any. */
export function doneInSomeForm(path: string, answer: PlainAnswer): PlainAnswer {
  if (answer.text !== '{"success":true}' || isFixedAt(path) || !isSaidOtherwise(path, 'done')) return answer;
  return path.length % 2 === 0 ? { text: null, status: 204 } : { ...answer, status: 202 };
}

function restate(value: unknown, id: string, name: string): unknown {
  if (Array.isArray(value)) return value.map((item) => restate(item, id, name));
  if (typeof value === 'object' && value !== null) return restateRecord(value as Record<string, unknown>, id);
  if (value === undefined) return isSaidOtherwise(id, name) ? null : undefined;
  const isFigure = typeof value === 'number' || /^-?\d+\.\d+$/.test(String(value));
  const isId = /(^id|Id|[cC]ursor)$/.test(name) && /^[1-9]\d{0,14}$/.test(String(value));
  if (!(isFigure || isId) || FIXED_FIELDS.test(name) || !isSaidOtherwise(id, name)) return value;
  if (isId) return typeof value === 'string' ? Number(value) : String(value);
  return String(value).replace(/(\.\d+)$/, '$10');
}

function restateRecord(record: Record<string, unknown>, outerId: string): Record<string, unknown> {
  const id = ID_FIELDS.map((name) => record[name]).find((known) => typeof known === 'string') ?? outerId;
  return Object.fromEntries(
    Object.entries(record).map(([name, value]) => [
      name,
      FIXED_RECORDS.includes(name) ? value : restate(value, String(id), name),
    ]),
  );
}

/** A decimal text, also with zeros that say nothing. */
export function figureInSomeForm(id: string, name: string, figure: string): string {
  if (!isSaidOtherwise(id, name)) return figure;
  return figure.includes('.') ? `${figure}0` : `${figure}.00`;
}

/** Says null of what the record hasn't got yet, as some services do in place of leaving it out. */
export function withNulls<Row extends object>(row: Row, id: string, names: readonly (keyof Row)[]): Row {
  const missing = names.filter((name) => row[name] === undefined && isSaidOtherwise(id, String(name)));
  return { ...row, ...Object.fromEntries(missing.map((name) => [name, null])) };
}

/** A list alone, or under `data`; an empty one also as null. For where the contract leaves that open. */
export function listInSomeForm<Row>(id: string, rows: readonly Row[]) {
  if (!isSaidOtherwise(id, 'list')) return rows;
  return rows.length > 0 ? { data: rows } : null;
}

let reads = 0;

/**
 * The rows, the first by `worthOf` first. What is worth the same has another order at each read, as in a database
 * without a second key to sort by, so that pages can overlap.
 */
export function sortByWorth<Row>(
  rows: readonly Row[],
  idOf: (row: Row) => string,
  worthOf: (row: Row) => number,
): Row[] {
  reads += 1;
  const placeOf = (row: Row) =>
    isSaidOtherwise(idOf(row), 'place') ? chanceAt(hashText(idOf(row)), reads) : 0;
  return rows
    .map((row) => ({ row, place: placeOf(row) }))
    .sort((one, other) => worthOf(other.row) - worthOf(one.row) || one.place - other.place)
    .map(({ row }) => row);
}
