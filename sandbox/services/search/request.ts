/*
 * Turns the raw JSON body of a search into a typed request, or throws a Refusal with status 400 at
 * the first thing that does not fit. Unknown fields are turned down before values are looked at,
 * then defaults are filled in, and the nested records go through the same helpers. Callers get a
 * SearchRequest whose scope, sort and filter keys come from fixed lists, so later steps need not
 * check them again.
 */
import { type Json, Refusal } from '../../api.ts';
import { FACET_KEYS, type FacetKey } from './entries.ts';

const SCOPES = ['all', 'markets', 'sports', 'up_or_down', 'traders', 'my_positions'] as const;
const SORTS = ['relevance', 'live', 'volume_desc', 'ending_soon', 'new'] as const;

export interface SearchRequest {
  query: string;
  scope: (typeof SCOPES)[number];
  sort: (typeof SORTS)[number];
  limit: number;
  offset: number;
  includeCombos: boolean;
  filters: Partial<Record<FacetKey, string[]>>;
  context: { polymarketProxyAddress?: string; watchlistIds: string[] };
}

const FIELDS = ['query', 'scope', 'sort', 'limit', 'offset', 'includeCombos', 'filters', 'context'];
const CONTEXT_FIELDS = ['polymarketProxyAddress', 'watchlistIds', 'currentScope'];

function need(isGood: boolean, message: string): void {
  if (!isGood) throw new Refusal(400, 'INVALID_REQUEST', message);
}

/** The request, once every field of it is what it should be. */
export function readSearchRequest(body: Json): SearchRequest {
  needFields(body, FIELDS, 'The request');
  // Defaults stand in for absent fields only. A null sort or limit is not replaced and gets
  // refused below, and query has no default, so it is required, though an empty text passes.
  const { query, sort = 'relevance', scope = 'all', limit = 40, offset = 0, includeCombos = false } = body;
  need(typeof query === 'string' && query.length <= 200, 'query must be a text of at most 200 characters.');
  // Both ends count: a limit of 0 is accepted and asks for the totals and facets without rows.
  need(Number.isInteger(limit) && Number(limit) >= 0 && Number(limit) <= 100, 'limit must be from 0 to 100.');
  need(Number.isInteger(offset) && Number(offset) >= 0, 'offset must be a whole number.');
  need(typeof includeCombos === 'boolean', 'includeCombos must be true or false.');
  const context = recordIn(body, 'context');
  needFields(context, CONTEXT_FIELDS, 'context');
  // currentScope is checked against the scopes but not handed on, so it has no influence on the
  // result.
  const { polymarketProxyAddress: address, watchlistIds = [], currentScope = scope } = context;
  need(address === undefined || /^0x[0-9a-f]{40}$/i.test(String(address)), 'This is no account address.');
  oneOf(SCOPES, currentScope, 'context.currentScope');
  return {
    query: String(query),
    sort: oneOf(SORTS, sort, 'sort'),
    scope: oneOf(SCOPES, scope, 'scope'),
    limit: Number(limit),
    offset: Number(offset),
    includeCombos: includeCombos === true,
    filters: readFilters(recordIn(body, 'filters')),
    context: {
      ...(address !== undefined && { polymarketProxyAddress: String(address) }),
      watchlistIds: texts(watchlistIds, 'context.watchlistIds'),
    },
  };
}

/**
 * The keys are checked before the values, which is why the result can be typed by FacetKey. A
 * group that was not sent stays absent, and narrow takes that as no choice.
 */
function readFilters(filters: Json): SearchRequest['filters'] {
  needFields(filters, FACET_KEYS, 'filters');
  return Object.fromEntries(
    Object.entries(filters).map(([key, slugs]) => [key, texts(slugs, `filters.${key}`)]),
  );
}

/**
 * Absent and null both become an empty record. Arrays need their own test because typeof calls
 * them objects too.
 */
function recordIn(body: Json, name: string): Json {
  const value = body[name] ?? {};
  need(typeof value === 'object' && !Array.isArray(value), `${name} must be a record.`);
  return value as Json;
}

function needFields(record: Json, known: readonly string[], name: string): void {
  const unknown = Object.keys(record).find((field) => !known.includes(field));
  need(unknown === undefined, `${name} has no field "${unknown}".`);
}

function texts(value: unknown, name: string): string[] {
  need(
    Array.isArray(value) && value.every((item) => typeof item === 'string'),
    `${name} must be a list of texts.`,
  );
  return value as string[];
}

/**
 * Gives back the member of the list instead of the input, so the type narrows without a cast.
 */
function oneOf<const Value extends string>(values: readonly Value[], value: unknown, name: string): Value {
  const known = values.find((one) => one === value);
  if (known === undefined)
    throw new Refusal(400, 'INVALID_REQUEST', `${name} must be one of ${values.join(', ')}.`);
  return known;
}
