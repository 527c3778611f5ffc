import { type Translate, translate } from '@/core/translate';
import {
  type Hip4OutcomeMeta,
  type Hip4OutcomeSpec,
  type Hip4QuestionSpec,
  type Hip4TemplateRole,
  outcomeIdsOf,
} from './outcomeMeta';
import { type Hip4OutcomeTemplate, resolveTemplateDisplay, templateIdOf } from './templates';

type Templates = readonly Hip4OutcomeTemplate[];

/** Puts words in the place of template references; what cannot be resolved gets a neutral name. */
export function resolveHip4OutcomeMetaTemplates(
  meta: Hip4OutcomeMeta,
  templates: Templates | null | undefined,
  t: Translate = translate,
): Hip4OutcomeMeta {
  const parentTemplates = new Map(
    meta.questions.flatMap((question) => {
      const id = templateIdOf(question.name);
      return id ? outcomeIdsOf(question).map((outcomeId) => [outcomeId, id] as const) : [];
    }),
  );
  const withVenue = new Set(meta.outcomes.filter(({ venue }) => venue).map(({ outcome }) => outcome));
  return {
    ...meta,
    outcomes: meta.outcomes.map((outcome) =>
      resolveOutcome(outcome, parentTemplates.get(outcome.outcome), templates ?? [], t),
    ),
    questions: meta.questions.map((question) =>
      outcomeIdsOf(question).some((outcomeId) => withVenue.has(outcomeId))
        ? resolveQuestion(question, templates ?? [], t)
        : question,
    ),
  };
}

const unavailable = (t: Translate) =>
  t('hip4.detailsUnavailable', 'Market details are temporarily unavailable.');

function resolveOutcome(
  outcome: Hip4OutcomeSpec,
  parentTemplate: string | undefined,
  templates: Templates,
  t: Translate,
): Hip4OutcomeSpec {
  const { name, description, sideSpecs } = outcome;
  const id = templateIdOf(name);
  if (id === null) return outcome;
  const resolved = resolveTemplateDisplay(outcome, templates);
  const display = resolved && namesOutcome(resolved.template.role, parentTemplate) ? resolved : null;
  const [yes, no] = sideSpecs;
  return {
    ...outcome,
    name: display?.name ?? t('hip4.unnamedOutcome', 'Outcome {{number}}', { number: `${outcome.outcome}` }),
    description: display?.description ?? unavailable(t),
    sideSpecs: sideSpecs.map((side, index) => ({
      ...side,
      name: display?.sideNames?.[index] ?? templateIdOf(side.name) ?? side.name,
    })),
    ...(display && { template: display.template }),
    rawTemplate: { id, name, description, ...(yes && no && { sideNames: [yes.name, no.name] }) },
  };
}

/** A template for the outcomes of one kind of question would misname those of another. */
function namesOutcome(role: Hip4TemplateRole, parentTemplate: string | undefined): boolean {
  if (role === 'question') return false;
  if (role.standaloneOutcome) return true;
  return parentTemplate !== undefined && role.questionOutcome?.parent === parentTemplate;
}

function resolveQuestion(question: Hip4QuestionSpec, templates: Templates, t: Translate): Hip4QuestionSpec {
  if (templateIdOf(question.name) === null) return question;
  const display = resolveTemplateDisplay(question, templates);
  if (display?.template.role === 'question') {
    return { ...question, name: display.name, description: display.description, template: display.template };
  }
  const name = t('hip4.unnamedQuestion', 'Question {{number}}', { number: `${question.question}` });
  return { ...question, name, description: unavailable(t) };
}

/** Will the underlying's average over `twapSeconds` reach the target before expiry? */
interface Hip4PriceTouchInfo {
  underlying: string;
  targetPrice: string;
  expiry: string;
  twapSeconds: number;
  priceDescription: string;
}

export function getHip4PriceTouchInfo(
  outcome: Pick<Hip4OutcomeSpec, 'template'> | null | undefined,
): Hip4PriceTouchInfo | null {
  if (outcome?.template?.id !== 'priceTouch') return null;
  const { perp, target, time, priceDescription, seconds } = outcome.template.fields;
  const twapSeconds = Number(seconds || Number.NaN);
  if (!perp || !target || !time || !priceDescription) return null;
  if (!Number.isSafeInteger(twapSeconds) || twapSeconds < 0) return null;
  return { underlying: perp, targetPrice: target, expiry: time, twapSeconds, priceDescription };
}
