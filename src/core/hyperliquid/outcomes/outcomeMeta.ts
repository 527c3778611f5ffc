/** What the exchange says of its outcomes and of the questions that group them. */
import * as v from 'valibot';
import { AnyText, anyItems, knownItems, maybe, validItems } from '@/core/schemas';

interface Hip4TemplateOutcomeRole {
  standaloneOutcome?: { sideNames: [string, string] };
  questionOutcome?: { parent: string };
}

export type Hip4TemplateRole = 'question' | Hip4TemplateOutcomeRole;

/** The template that a name was made from, and the values that filled it. */
export interface Hip4AppliedTemplate {
  id: string;
  role: Hip4TemplateRole;
  /** As the description holds them, not formatted. */
  fields: Record<string, string>;
  underlyingForIcon: string | null;
}

const Side = v.object({ name: AnyText, token: maybe(v.number()) });

/** YES first. One that can't be read keeps its place, without a name. */
export const SideSpecs = v.fallback(v.array(v.fallback(Side, { name: '' })), []);

const OutcomeSpec = v.object({
  outcome: v.number(),
  name: AnyText,
  description: AnyText,
  sideSpecs: SideSpecs,
  quoteToken: maybe(v.string()),
  venue: maybe(v.string()),
});

const QuestionSpec = v.object({
  question: v.number(),
  name: AnyText,
  description: AnyText,
  namedOutcomes: anyItems(v.number()),
  /** Wins when none of the named outcomes does. */
  fallbackOutcome: maybe(v.number()),
  settledNamedOutcomes: maybe(validItems(v.number())),
});

export const OutcomeMeta = v.object({
  outcomes: knownItems(OutcomeSpec),
  questions: anyItems(QuestionSpec),
});

export type OutcomeMeta = v.InferOutput<typeof OutcomeMeta>;

export interface Hip4OutcomeSpec extends v.InferOutput<typeof OutcomeSpec> {
  template?: Hip4AppliedTemplate;
  /** The texts as they came, for an outcome that is listed through a template. */
  rawTemplate?: { id: string; name: string; description: string; sideNames?: [string, string] };
}

export interface Hip4QuestionSpec extends v.InferOutput<typeof QuestionSpec> {
  template?: Hip4AppliedTemplate;
}

export interface Hip4OutcomeMeta {
  outcomes: Hip4OutcomeSpec[];
  questions: Hip4QuestionSpec[];
}

/** Begins a name that only refers to a template; the template's id follows. */
export const TEMPLATE_PREFIX = 'template:';

export const outcomeIdsOf = ({ fallbackOutcome, namedOutcomes }: Hip4QuestionSpec): number[] =>
  fallbackOutcome === undefined ? namedOutcomes : [fallbackOutcome, ...namedOutcomes];
