import * as v from 'valibot';
import { isRecord, parseNumeric, type UnknownRecord } from './records';

/** Building blocks for the valibot schemas that read answers, messages and stored records. */

export const FilledText = v.pipe(v.string(), v.nonEmpty());

/** A text that only decorates: whatever else stands in its place, or nothing, reads as an empty one. */
export const AnyText = v.fallback(v.string(), '');

/** A number, or a text that reads as one. Everything else is missing, never 0. */
export const Figure = v.optional(v.pipe(v.unknown(), v.transform(parseNumeric)));

/** The same, where the record says nothing without it. `orNull(KnownFigure)` reads null where nothing is known. */
export const KnownFigure = v.pipe(v.unknown(), v.transform(parseNumeric), v.number());

/** The same for a count or a sum that nobody would miss: where nothing readable is told, it is 0. */
export const FigureOrZero = v.fallback(KnownFigure, 0);

/** An id or a cursor, which one service writes as a text and another as a number. */
export const IdText = v.pipe(
  v.union([v.string(), v.pipe(v.number(), v.safeInteger())]),
  v.transform(String),
  v.nonEmpty(),
);

/** Off, unless it is plainly on. */
export const Flag = v.fallback(v.boolean(), false);

/** A text that `Date.parse` understands. */
export const DateText = v.pipe(
  v.string(),
  v.check((text) => Number.isFinite(Date.parse(text))),
);

/** A whole number from 1 on that a number can hold exactly. */
export const PositiveWhole = v.pipe(v.number(), v.safeInteger(), v.minValue(1));

/** A whole amount in a token's smallest unit. */
export const BaseUnits = v.pipe(v.string(), v.regex(/^(0|[1-9]\d*)$/));

/** "0.5" and "12", with at most 8 digits after the point. */
export const DecimalText = v.pipe(v.string(), v.regex(/^(0|[1-9]\d*)(\.\d{1,8})?$/));

/** An id that the app and the backend agree on, such as a purchase's. */
export const Identifier = v.pipe(v.string(), v.regex(/^[A-Za-z0-9_-]{8,128}$/));

/** Any object but a list. `Shape` is taken on trust: for what is only handed on, such as typed data to sign. */
export const anyRecord = <Shape = UnknownRecord>() => v.custom<NoInfer<Shape>>(isRecord);

/** One damaged field must not cost the others: what does not fit reads as if it were missing. */
export const maybe = <Schema extends v.GenericSchema>(schema: Schema) =>
  v.fallback(v.optional(schema), undefined);

/** The same for a field that says null where it has nothing. */
export const orNull = <Schema extends v.GenericSchema>(schema: Schema) =>
  v.fallback(v.nullable(schema), null);

/** May be missing, also as null. Anything else that does not fit costs the record: for what money depends on. */
export const whenGiven = <Value>(schema: v.GenericSchema<unknown, Value>) =>
  v.optional(
    v.pipe(
      v.nullable(schema),
      v.transform((value) => value ?? undefined),
    ),
  );

/** `v.object` takes a list for an object without fields. Use this where every field is optional. */
export function plainObject<const Entries extends v.ObjectEntries>(entries: Entries) {
  const schema = v.object(entries);
  return v.pipe(anyRecord<v.InferInput<typeof schema>>(), schema);
}

/** A list without the items that do not fit: one damaged item must not cost the others. */
export const validItems = <Item>(item: v.GenericSchema<unknown, Item>) =>
  v.pipe(
    v.array(v.unknown()),
    v.transform((items) =>
      items.flatMap((value) => {
        const read = v.safeParse(item, value);
        return read.success ? [read.output] : [];
      }),
    ),
  );

/** The same for a list whose emptiness says something: of one in which nothing fits, nothing is known. */
export const knownItems = <Item>(item: v.GenericSchema<unknown, Item>) =>
  v.pipe(
    v.array(v.unknown()),
    v.rawTransform<unknown[], Item[]>(({ dataset: { value }, addIssue, NEVER }) => {
      const items = v.parse(validItems(item), value);
      if (items.length > 0 || value.length === 0) return items;
      addIssue({ message: 'No item of the list can be read' });
      return NEVER;
    }),
  );

/** `validItems`, and whether there were others: without them a sum is too low, and what is not listed may be there. */
export const partialItems = <Item>(item: v.GenericSchema<unknown, Item>) =>
  v.pipe(
    v.array(v.unknown()),
    v.transform((all) => {
      const items = v.parse(validItems(item), all);
      return { items, isPartial: items.length < all.length };
    }),
  );

/** For an answer that is a list: bare, or under `data`. Where there is nothing, some services say null or `{}`. */
export const listAnswer = <List>(list: v.GenericSchema<unknown, List>) =>
  v.pipe(v.unknown(), v.transform(unwrapList), list);

function unwrapList(answer: unknown): unknown {
  const list = isRecord(answer) && 'data' in answer ? answer.data : answer;
  return list === null || (isRecord(list) && Object.keys(list).length === 0) ? [] : list;
}

/** `validItems` for a list that may be missing: it is empty then. */
export const anyItems = <Item>(item: v.GenericSchema<unknown, Item>) => v.fallback(validItems(item), []);

/** `validItems` for the values of a map. */
export const validValues = <Value>(value: v.GenericSchema<unknown, Value>) =>
  v.pipe(
    anyRecord(),
    v.transform((map) =>
      Object.fromEntries(v.parse(validItems(v.tuple([v.string(), value])), Object.entries(map))),
    ),
  );
