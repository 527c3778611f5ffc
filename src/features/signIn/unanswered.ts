import type { Translate } from '@/ui/language';

/** How requests fail that got no answer, or one that is none of the service's. */
const UNANSWERED = ['TypeError', 'SyntaxError'];

/** The platform's own words for a lost connection help nobody; what the service says itself stays as it is. */
export function describeUnanswered(failure: Error, t: Translate): string | undefined {
  if (!UNANSWERED.includes(failure.name)) return undefined;
  return t('signIn.unanswered', 'Nuvra can’t be reached. Check your connection and try again.');
}
