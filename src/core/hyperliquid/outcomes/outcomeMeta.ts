/** What the exchange says of its outcomes and of the questions that group them. */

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

export interface Hip4OutcomeSpec {
  outcome: number;
  name: string;
  description: string;
  sideSpecs: { name: string; token?: number }[];
  quoteToken?: string;
  venue?: string;
  template?: Hip4AppliedTemplate;
  /** The texts as they came, for an outcome that is listed through a template. */
  rawTemplate?: { id: string; name: string; description: string; sideNames?: [string, string] };
}

export interface Hip4QuestionSpec {
  question: number;
  name: string;
  description: string;
  namedOutcomes: number[];
  /** Wins when none of the named outcomes does. */
  fallbackOutcome: number;
  settledNamedOutcomes?: number[];
  template?: Hip4AppliedTemplate;
}

export interface Hip4OutcomeMeta {
  outcomes: Hip4OutcomeSpec[];
  questions: Hip4QuestionSpec[];
}

/** Begins a name that only refers to a template; the template's id follows. */
export const TEMPLATE_PREFIX = 'template:';

export const outcomeIdsOf = (question: Hip4QuestionSpec): number[] => [
  question.fallbackOutcome,
  ...question.namedOutcomes,
];
