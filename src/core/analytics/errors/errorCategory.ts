type AnalyticsErrorCategory =
  | 'cancelled_or_rejected'
  | 'timeout'
  | 'network'
  | 'insufficient_funds'
  | 'authentication'
  | 'rate_limited'
  | 'validation'
  | 'unknown';

/** Tried in this order: a message may fit several. */
const categories: readonly (readonly [AnalyticsErrorCategory, RegExp])[] = [
  ['cancelled_or_rejected', /cancel|reject|denied|dismiss/i],
  ['timeout', /timeout|timed out|abort/i],
  ['network', /network|offline|fetch|connection/i],
  ['insufficient_funds', /insufficient|balance|funds/i],
  ['authentication', /expired|unauthori[sz]ed|session|authentication/i],
  ['rate_limited', /rate.?limit|too many|429/i],
  ['validation', /invalid|minimum|maximum|validation/i],
];

/** What kind of failure an error tells of, so that its message need not travel. */
export function analyticsErrorCategory(error: unknown): AnalyticsErrorCategory {
  const text = error instanceof Error ? error.message : typeof error === 'string' ? error : '';
  return categories.find(([, pattern]) => pattern.test(text))?.[0] ?? 'unknown';
}
