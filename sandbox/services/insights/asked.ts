import type { Context } from 'hono';
import { backend, bodyOf, type Json, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { callerOf, type Person } from '../../world/people/people.ts';

/** Turns the text of one query value into what is meant, or nothing when it makes no sense. */
type Reader<Value> = (text: string) => Value | undefined;
type Readers = Record<string, Reader<unknown>>;
type Query<Known extends Readers> = { [Name in keyof Known]?: ReturnType<Known[Name]> };

export const number =
  (least = 0, most = 1e12): Reader<number> =>
  (text) =>
    /^-?\d+(\.\d+)?$/.test(text) && Number(text) >= least && Number(text) <= most ? Number(text) : undefined;
export const whole =
  (least = 0, most = 1e6): Reader<number> =>
  (text) =>
    /^\d+$/.test(text) ? number(least, most)(text) : undefined;
export const flag: Reader<boolean> = (text) =>
  text === 'true' ? true : text === 'false' ? false : undefined;
export const text: Reader<string> = (given) => given;
export const moment: Reader<number> = (given) => {
  const at = /^\d+$/.test(given) ? Number(given) : Date.parse(given);
  return Number.isFinite(at) ? at : undefined;
};
export const oneOf =
  <Choice extends string>(choices: readonly Choice[]): Reader<Choice> =>
  (given) =>
    choices.find((choice) => choice === given);
/** Members joined by ","; an empty list restricts nothing. */
export const listOf =
  <Member>(member: Reader<Member>): Reader<Member[]> =>
  (given) => {
    const members = given === '' ? [] : given.split(',').map(member);
    return members.some((one) => one === undefined) ? undefined : (members as Member[]);
  };

export const paging = { limit: whole(1, 100), offset: whole() };

export interface Asked<Known extends Readers> {
  query: Query<Known>;
  /** A value that the path names. */
  named(name: string): string;
  /** Where pictures are served. */
  origin: string;
  /** Who asks, when they said so. */
  person: Person | undefined;
}

const refused = (message: string) => new Refusal(400, 'INVALID_REQUEST', message);

function readQuery<Known extends Readers>(c: Context, readers: Known): Query<Known> {
  const query: Record<string, unknown> = {};
  for (const [name, given] of new URL(c.req.url).searchParams) {
    const read = Object.hasOwn(readers, name) ? readers[name] : undefined;
    if (!read) throw refused(`${name} is not a parameter of this request.`);
    if (Object.hasOwn(query, name)) throw refused(`${name} was given twice.`);
    query[name] = read(given);
    if (query[name] === undefined) throw refused(`${name} is not valid.`);
  }
  return query as Query<Known>;
}

interface InsightsRoutes {
  get<Known extends Readers>(path: string, readers: Known, answer: (asked: Asked<Known>) => unknown): void;
  /** `fields` are the body's, all of them needed; no others are taken. */
  post(path: string, fields: readonly string[], answer: (body: Json, origin: string) => unknown): void;
}

/**
 * Routes of the analytics API. Its reads are open to everybody, but a token that comes along must be good,
 * and a parameter that is unknown or makes no sense is refused.
 */
export function insightsRoutes(sandbox: Sandbox, define: (routes: InsightsRoutes) => void): void {
  const callerIn = (c: Context): Person | undefined => {
    const person = callerOf(sandbox, c);
    if (!person && c.req.header('authorization')) {
      throw new Refusal(401, 'INVALID_ACCESS_TOKEN', 'Your session has ended.');
    }
    return person;
  };
  backend(sandbox, (routes) => {
    define({
      get(path, readers, answer) {
        routes.get(`/v1${path}`, (c) => {
          const asked = {
            person: callerIn(c),
            query: readQuery(c, readers),
            named: (name: string) => c.req.param(name) ?? '',
            origin: new URL(c.req.url).origin,
          };
          return c.json(answer(asked) as Json);
        });
      },
      post(path, fields, answer) {
        routes.post(`/v1${path}`, async (c) => {
          callerIn(c);
          const body = await bodyOf(c);
          const names = Object.keys(body);
          if (names.length !== fields.length || !fields.every((name) => names.includes(name))) {
            throw refused(`The body must hold ${fields.join(' and ')}, and nothing else.`);
          }
          return c.json(answer(body, new URL(c.req.url).origin) as Json);
        });
      },
    });
  });
}

/** One page of a list under its own name, with where the next one starts. */
export function pageOf<Name extends string, Item>(
  name: Name,
  items: readonly Item[],
  { limit = 20, offset = 0 }: { limit?: number; offset?: number },
) {
  const shown = items.slice(offset, offset + limit);
  const next = offset + shown.length;
  const hasMore = next < items.length;
  return {
    [name]: shown,
    total: items.length,
    limit,
    offset,
    hasMore,
    ...(hasMore && { nextOffset: next }),
  } as { [Key in Name]: Item[] } & { total: number; hasMore: boolean; nextOffset?: number };
}
