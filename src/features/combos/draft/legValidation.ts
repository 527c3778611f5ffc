import * as v from 'valibot';
import type { ComboValidationIssue } from '@/core/predictions/trading/combos';
import { KnownFigure, maybe, validItems } from '@/core/schemas';

const TrimmedText = v.pipe(v.string(), v.trim(), v.nonEmpty());

export const ValidationIssue: v.GenericSchema<unknown, ComboValidationIssue> = v.pipe(
  v.object({
    code: TrimmedText,
    message: TrimmedText,
    conditionIds: v.fallback(validItems(TrimmedText), []),
    resolution: maybe(v.picklist(['remove', 'replace'])),
  }),
  v.transform(({ resolution, ...issue }) => (resolution ? { ...issue, resolution } : issue)),
);

/** What the backend says of a draft's picks. */
export const LegValidation = v.object({
  legs: v.array(v.object({ conditionId: v.string(), positionId: v.string(), state: v.string() })),
  issues: validItems(ValidationIssue),
  revision: v.string(),
  /** "fresh", "stale", "warming" or "unavailable" */
  catalogStatus: v.string(),
  /** Of the whole draft: "valid", "invalid" or "unknown" */
  status: v.string(),
  maxLegCount: v.nullish(KnownFigure, null),
});
export type ComboLegValidation = v.InferOutput<typeof LegValidation>;
