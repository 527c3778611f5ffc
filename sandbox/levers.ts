import { bodyOf, type Json, Refusal } from './api.ts';
import { defineState, type Sandbox } from './sandbox.ts';

export interface Option {
  value: string;
  label: string;
  /** Options of one group stand under its name in the list. */
  group?: string;
}

/** One value that a lever takes: how the page asks for it, and how it is read from the request. */
export interface Field<Value = unknown> {
  label: string;
  /** Shown in the empty input. */
  example?: string;
  isOptional?: boolean;
  /** The page offers a list instead of an input. */
  options?(): readonly Option[];
  /** What the input suggests while somebody types. */
  suggestions?(): readonly string[];
  /** The form sends texts, tests send any JSON. Throws a `Refusal` for what does not fit. */
  read(value: unknown): Value;
}

type Fields = Record<string, Field>;

/** A way to make something happen in the sandbox, for people (a form at `/`) and for browser tests. */
export interface Lever<Taken extends Fields = Fields> {
  /** Below `/sandbox`. A `:name` in it is the field of that name. */
  path: string;
  /** "DELETE" for a lever that takes back what the one at the same path did. */
  method?: 'POST' | 'DELETE';
  name: string;
  /** One sentence: what happens. */
  about: string;
  fields: Taken;
  /** Does it, or throws a `Refusal`. The page shows `message`; a test reads `data`. */
  run(values: { [Name in keyof Taken]: ReturnType<Taken[Name]['read']> }): Outcome | Promise<Outcome>;
}

interface Outcome {
  message: string;
  data?: unknown;
}

/** Every lever, in the order in which the services declared them. */
export const levers = defineState((): Lever[] => []);

/** Serves a lever below `/sandbox` and lists it on the page. */
export function addLever<Taken extends Fields>(sandbox: Sandbox, declared: Lever<Taken>): void {
  const lever = declared as Lever;
  levers(sandbox).push(lever);
  sandbox.app.on(lever.method ?? 'POST', `/sandbox${lever.path}`, async (c) => {
    try {
      const sent: Json = { ...(await bodyOf(c)), ...c.req.param() };
      const unknown = Object.keys(sent).find((name) => !Object.hasOwn(lever.fields, name));
      if (unknown) throw new Refusal(400, 'INVALID_REQUEST', `This lever has no field "${unknown}".`);
      const values = Object.entries(lever.fields).map(([name, { read }]) => [name, read(sent[name])]);
      return c.json({ success: true, ...(await lever.run(Object.fromEntries(values))) });
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      return Response.json({ success: false, error: error.message }, { status: error.status });
    }
  });
}

type Hints = Pick<Field, 'example' | 'options' | 'suggestions'>;

/** A field whose value is what `parse` makes of it; undefined means that it does not fit. */
function checked<Value>(
  label: string,
  hints: Hints,
  expected: string,
  parse: (value: unknown) => Value | undefined,
): Field<Value> {
  return {
    label,
    ...hints,
    read(value) {
      const parsed = parse(value);
      if (parsed === undefined) throw new Refusal(400, 'INVALID_REQUEST', `${label} must be ${expected}.`);
      return parsed;
    },
  };
}

const matching = (pattern: RegExp) => (value: unknown) => {
  const text = typeof value === 'string' || typeof value === 'number' ? String(value).trim() : '';
  return pattern.test(text) ? text : undefined;
};

/** The kinds of field. Each must be given, unless it is wrapped in `optional`. */
export const field = {
  text: (label: string, hints: Hints = {}) => checked(label, hints, 'given', matching(/./)),

  email: (label: string, hints: Hints = {}) =>
    checked(label, { example: 'ada@example.com', ...hints }, 'an e-mail address', matching(/^\S+@\S+$/)),

  /** Whole tokens or dollars as decimal text, so that it stays exact. */
  amount: (label: string, hints: Hints = {}) =>
    checked(label, { example: '25', ...hints }, 'a number such as 12.50', matching(/^\d+(\.\d+)?$/)),

  /** Zero or more. */
  number: (label: string, hints: Hints = {}) =>
    checked(label, hints, 'a number', (value) => {
      const text = matching(/^\d+(\.\d+)?$/)(value);
      return text === undefined ? undefined : Number(text);
    }),

  oneOf: <const Value extends string>(label: string, values: readonly Value[]) =>
    checked(
      label,
      { options: () => values.map((value) => ({ value, label: value })) },
      `one of ${values.join(', ')}`,
      (value) => values.find((known) => known === value),
    ),

  /** True or false, also as a text. */
  yesOrNo: (label: string) =>
    checked(
      label,
      {
        options: () => [
          { value: 'true', label: 'yes' },
          { value: 'false', label: 'no' },
        ],
      },
      'true or false',
      (value) => [true, false].find((known) => String(known) === String(value)),
    ),

  /** Any JSON value; a text is parsed, since that is all a form can send. */
  json: (label: string, hints: Hints = {}) =>
    checked<unknown>(label, hints, 'JSON', (value) => {
      try {
        return typeof value === 'string' ? JSON.parse(value) : value;
      } catch {
        return undefined;
      }
    }),

  /** Undefined when it is left out. */
  optional: <Value>(inner: Field<Value>): Field<Value | undefined> => ({
    ...inner,
    isOptional: true,
    read: (value) => (value === undefined ? undefined : inner.read(value)),
  }),

  /** Also takes null, with which a test clears a setting. */
  nullable: <Value>(inner: Field<Value>): Field<Value | null> => ({
    ...inner,
    read: (value) => (value === null ? null : inner.read(value)),
  }),
};
