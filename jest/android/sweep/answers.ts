/** Stands between the app and the sandbox: keeps the answers that a screen gets, and gives them again with faults. */
import { isRecord, type UnknownRecord } from '@/core/records';
import { outside } from '../outside';
import { type Alteration, alter, findFields } from './fields';
import { shorten } from './shorten';

interface Answer {
  name: string;
  status: number;
  headers: [string, string][];
  bytes: ArrayBuffer;
  /** Undefined when it is no JSON. */
  json: unknown;
}

const kept = new Map<string, Promise<Answer>>();
const keptMessages = new Map<string, UnknownRecord>();
const sockets = new Set<AppSocket>();
let faults: readonly Alteration[] = [];

export const traffic = {
  /** Of the screen that is shown. */
  address: '',
  /** Requests without an answer yet. */
  waiting: 0,
  /** The fields of what has been answered since `giveAnswers`, by its name. */
  heard: new Map<string, Map<string, boolean>>(),
  /** The faults that have reached the app. */
  given: new Set<Alteration>(),
};

export function forgetAnswers(): void {
  kept.clear();
  keptMessages.clear();
}

/** From now on, these are wrong with the answers. */
export function giveAnswers(alterations: readonly Alteration[] = []): void {
  faults = alterations;
  traffic.heard = new Map();
  traffic.given = new Set();
}

/** Notes the fields of an answer, then puts the faults into it. */
function spoil(name: string, holder: { answer: unknown }): void {
  traffic.heard.set(name, findFields(holder.answer, traffic.heard.get(name)));
  for (const fault of faults) if (fault.answer === name && alter(holder, fault)) traffic.given.add(fault);
}

function parse(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

const decode = (bytes: ArrayBuffer | Uint8Array) => new TextDecoder().decode(new Uint8Array(bytes));

/** A node and the exchange answer each question in another form, all at one address. */
function nameAnswer(method: string, { pathname }: URL, question: unknown): string {
  const path = pathname.replace(/\/(?=[^/]*\d)([^/]{12,}|\d+)(?=\/|$)/g, '/*');
  const [first] = [question].flat() as { method?: string; type?: string }[];
  const detail = /^\/(rpc|hyperliquid)/.test(path) && (first?.method ?? first?.type);
  return [method, path, detail].filter(Boolean).join(' ');
}

/** Many requests name the present moment, and no two questions to a node have the same number. */
const withoutMoment = (request: string) =>
  request
    .replace(/\d{4}-\d\d-\d\dT\d\d(:|%3A)\d\d(:|%3A)[\d.]+Z/g, 'now')
    .replace(/\b1[6-9]\d{8}(\d{3})?\b/g, 'now')
    .replace(/"id":\d+/g, '');

const send = outside.fetch;

async function ask(name: string, url: string, init: RequestInit): Promise<Answer> {
  const response = await send(url, init);
  const { status, headers } = response;
  const bytes = await response.arrayBuffer();
  const isJson = headers.get('content-type')?.includes('json');
  const json = isJson ? shorten(parse(decode(bytes)), traffic.address) : undefined;
  return { name, status, headers: [...headers], bytes, json };
}

outside.fetch = (async (url: string, init: RequestInit = {}) => {
  const { method = 'GET', body } = init;
  const asked = body ? decode(body as Uint8Array) : '';
  const question = parse(asked);
  const key = withoutMoment(`${method} ${url} ${asked}`);
  traffic.waiting += 1;
  try {
    const answer = kept.get(key) ?? ask(nameAnswer(method, new URL(url), question), url, init);
    kept.set(key, answer);
    answer.catch(() => kept.delete(key));
    return respond(await answer, url, question);
  } finally {
    traffic.waiting -= 1;
  }
}) as unknown as typeof fetch;

function respond({ name, status, headers, ...answer }: Answer, url: string, question: unknown) {
  let { bytes } = answer;
  if (answer.json !== undefined) {
    const holder = { answer: JSON.parse(JSON.stringify(answer.json)) };
    numberLike(question, holder.answer);
    spoil(name, holder);
    bytes = new TextEncoder().encode(JSON.stringify(holder.answer)).buffer as ArrayBuffer;
  }
  // The app goes by the server's clock, which must not stand still with the answers.
  const dated = headers.map(([key, value]) => [key, key === 'date' ? new Date().toUTCString() : value]);
  return {
    ...{ status, statusText: '', url, redirected: false, headers: dated },
    arrayBuffer: async () => bytes,
    text: async () => decode(bytes),
  };
}

/** The answer of a node bears the number of its question. */
function numberLike(question: unknown, answer: unknown): void {
  const questions = [question].flat() as { id?: unknown }[];
  for (const [index, one] of ([answer].flat() as ({ jsonrpc?: string; id?: unknown } | null)[]).entries())
    if (one?.jsonrpc) one.id = questions[index]?.id;
}

class AppSocket extends outside.WebSocket {
  constructor(...parts: ConstructorParameters<typeof outside.WebSocket>) {
    super(...parts);
    sockets.add(this);
    this.on('close', () => sockets.delete(this));
  }

  override emit(event: string | symbol, ...parts: unknown[]): boolean {
    const [data, isBinary] = parts;
    const message = event === 'message' && !isBinary ? parse(String(data)) : undefined;
    return isRecord(message) ? this.tell(message) : super.emit(event, ...parts);
  }

  private tell(message: UnknownRecord): boolean {
    const { type, channel, event } = message;
    const name = ['socket', new URL(this.url).pathname, type ?? channel ?? event].filter(Boolean).join(' ');
    keptMessages.set(name, message);
    const holder = { answer: JSON.parse(JSON.stringify(message)) };
    spoil(name, holder);
    return super.emit('message', JSON.stringify(holder.answer), false);
  }

  /** Not all that a socket tells comes at once. */
  repeat(name: string): void {
    const message = keptMessages.get(name);
    if (message && name.startsWith(`socket ${new URL(this.url).pathname}`)) this.tell(message);
  }
}

Object.assign(outside, { WebSocket: AppSocket });

/** Sends the messages again in which something should be wrong, but that have not come this time. */
export function repeatMessages(): boolean {
  const missing = faults.filter(({ answer }) => keptMessages.has(answer) && !traffic.heard.has(answer));
  for (const name of new Set(missing.map(({ answer }) => answer)))
    for (const socket of sockets) socket.repeat(name);
  return missing.length > 0;
}
