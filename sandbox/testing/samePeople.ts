import { randomUUID } from 'node:crypto';
import { setPersonIds } from '../world/people/people.ts';

/**
 * Lets every run meet the same people: what their records lack hangs on who they are. The returned function ends it:
 * the next sandbox of this process names its first people before this is called again.
 */
export function namePeopleInTurn(): () => void {
  let people = 0;
  setPersonIds(() => `00000000-0000-4000-8000-${String(++people).padStart(12, '0')}`);
  return () => setPersonIds(randomUUID);
}
