/** Many outcomes are listed as "template:<id>" with only field values; the exchange publishes the wording apart. */
import * as v from 'valibot';
import { FilledText, maybe, plainObject, validItems } from '@/core/schemas';
import { parseHip4Description } from './descriptions';
import { formatUtcDay, formatUtcTime, parseHip4ExpiryToDate } from './expiry';
import { type Hip4AppliedTemplate, TEMPLATE_PREFIX } from './outcomeMeta';

const FieldType = v.picklist(['dateTime', 'date', 'string', 'shortString', 'hlPerp', 'uInt', 'uDecimal']);

const pair = <First extends v.GenericSchema, Second extends v.GenericSchema>(first: First, second: Second) =>
  v.pipe(v.array(v.unknown()), v.length(2), v.tuple([first, second]));

const OutcomeRole = v.pipe(
  plainObject({
    standaloneOutcome: maybe(v.object({ sideNames: pair(v.string(), v.string()) })),
    questionOutcome: maybe(v.object({ parent: FilledText })),
  }),
  v.check((role) => Boolean(role.standaloneOutcome || role.questionOutcome)),
);

const Template = v.object({
  id: v.string(),
  role: v.union([v.literal('question'), OutcomeRole]),
  name: v.string(),
  description: v.string(),
  keywords: v.array(pair(v.string(), FieldType)),
});

const Templates = v.fallback(validItems(Template), []);

export type Hip4OutcomeTemplate = v.InferOutput<typeof Template>;

/** The valid templates of the exchange's answer. */
export const parseHip4OutcomeTemplates = (answer: unknown): Hip4OutcomeTemplate[] =>
  v.parse(Templates, answer);

/** The id of the template that a name refers to. */
export const templateIdOf = (name: string): string | null =>
  name.startsWith(TEMPLATE_PREFIX) ? name.slice(TEMPLATE_PREFIX.length) : null;

interface Hip4TemplateDisplay {
  name: string;
  description: string;
  sideNames: string[] | undefined;
  template: Hip4AppliedTemplate;
}

/** The texts of the template that a name refers to, filled in. Null when the template or one of its fields is missing. */
export function resolveTemplateDisplay(
  listed: { name: string; description: string },
  templates: readonly Hip4OutcomeTemplate[],
): Hip4TemplateDisplay | null {
  const id = templateIdOf(listed.name);
  const template = id ? templates.find((known) => known.id === id) : undefined;
  if (!template) return null;
  const { role, keywords } = template;
  const fields = parseHip4Description(listed.description) ?? {};
  if (!keywords.every(([key]) => Object.hasOwn(fields, key))) return null;

  const fill = (text: string) =>
    keywords
      // Through a function: in a replacement text, "$" has a meaning.
      .reduce((filled, [key, type]) => filled.replaceAll(`{${key}}`, () => format(type, fields[key])), text)
      .replace(/\s+/g, ' ')
      .trim();
  const [perpKey] = keywords.find(([, type]) => type === 'hlPerp') ?? [];
  return {
    name: fill(template.name),
    description: fill(template.description),
    sideNames: role === 'question' ? undefined : role.standaloneOutcome?.sideNames.map(fill),
    template: { id: template.id, role, fields, underlyingForIcon: (perpKey && fields[perpKey]) || null },
  };
}

/** A value that does not have its type's form stays as it is. */
function format(type: v.InferOutput<typeof FieldType>, value = ''): string {
  switch (type) {
    case 'dateTime': {
      const time = parseHip4ExpiryToDate(value);
      return time ? formatUtcTime(time) : value;
    }
    case 'date': {
      const endOfDay = parseHip4ExpiryToDate(`${value}-2359`);
      return endOfDay ? formatUtcDay(endOfDay) : value;
    }
    case 'uInt':
      return value.replace(/^\d+$/, groupDigits);
    case 'uDecimal':
      return value.replace(/^\d+(?=(\.\d+)?$)/, groupDigits);
    default:
      return value;
  }
}

const groupDigits = (digits: string): string => digits.replace(/\B(?=(\d{3})+$)/g, ',');
