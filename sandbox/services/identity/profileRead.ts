/*
 * Answers who is signed in and whether this is that person's first profile read since profileRead
 * set up its own set of seen ids.
 */
import { backend } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';

/** The profile read that follows every sign-in. */
export function profileRead(sandbox: Sandbox): void {
  const seen = new Set<string>();
  backend(sandbox, (routes) => {
    routes.get('/auth/me', (c) => {
      const person = requireCaller(sandbox, c);
      // Ask before adding the id, or nobody would be new.
      const isNewUser = !seen.has(person.id);
      seen.add(person.id);
      return c.json({ success: true, user: profileOf(sandbox, person), isNewUser });
    });
  });
}
