/*
 * Works out which subjects a question means. The text is reduced to the words that name something,
 * active events are scored by how many of those words they contain, and subjects of the last
 * answer serve as the fallback. `aboutOf` is the way in, and an empty list from it means that
 * nothing fitted.
 */
import { tagLabel } from '../../../world/markets/catalogue/tags.ts';
import { listedEvents } from '../../../world/markets/eventLists.ts';
import { eventStatus } from '../../../world/markets/unified.ts';
import type { Question } from './reply.ts';
import { namedIn, type Subject, shortName, subjectOfEvent, titleOf } from './subjects.ts';

/** Words that ask, and name nothing. */
const FILLERS = new Set(
  `a about above all an and any are at be best bet better buy by can cent cents chance chances combo compare could
  current decide decided do does doing dollars explain for from get give go goes going happen happening has have hold
  how i if in is it its latest likely limit look looks market markets me my no now odds of on or order our own please
  position price prices probability put question refresh resolved rules sell settled shares should show tell than that
  the them there they think this to trade up us usdc want was we what when where which who why will win with would yes
  you your`.split(/\s+/),
);
const REFERENCE = /\b(its?|this|that|these|those|ones?|they|them|same|first|second|third|more|again)\b/;

/**
 * Splits at everything but letters, digits and the percent sign, in any script: "4.5%" becomes "4"
 * and "5%".
 */
const wordsIn = (text: string) => text.split(/[^\p{L}\p{N}%]+/u).filter(Boolean);

/** What the question names. Short numbers are amounts. */
const namesIn = (text: string) =>
  wordsIn(text).filter((word) => !FILLERS.has(word) && !/^(.|\d{1,3})$/.test(word));

/** Open events that hold most words of the question, the best match first. */
function findByWords({ sandbox }: Question, words: readonly string[]): Subject[] {
  const found = listedEvents(sandbox, ['polymarket', 'hyperliquid'])
    .filter((event) => eventStatus(sandbox, event) === 'active')
    .map((event) => {
      const names = [
        event.title,
        ...event.tags,
        ...event.tags.map(tagLabel),
        ...event.markets.map(shortName),
      ];
      const known = new Set(wordsIn(names.join(' ').toLowerCase()));
      // Forgives a plural on either side: "rate" finds "rates" and the reverse.
      const isKnown = (word: string) =>
        [word, `${word}s`, word.replace(/s$/, '')].some((form) => known.has(form));
      // Two of three words give 0.67 and pass, one of three fails. Without words this is 0 / 0,
      // and NaN fails the test below, so nothing is found.
      return { event, share: words.filter(isKnown).length / words.length };
    })
    .filter(({ share }) => share >= 0.5)
    .sort((one, other) => other.share - one.share || other.event.volume24h - one.event.volume24h);
  return found
    .filter(({ share }) => share === found[0]?.share)
    .slice(0, 3)
    .map(({ event }) => subjectOfEvent(sandbox, event));
}

/** What the question is about: what is attached, what its words find, or else what was talked about before. */
export function aboutOf(question: Question): readonly Subject[] {
  const { text, attached, earlier } = question;
  if (attached.length > 0) return attached;
  const names = namesIn(text);
  const found = findByWords(question, names);
  if (found.length > 0) return found;
  // Names that match nothing give an empty list unless a pointing word such as "it" is present;
  // otherwise an unknown topic would be answered with the previous one.
  return names.length === 0 || REFERENCE.test(text) ? namedIn(text, earlier, titleOf) : [];
}
