/*
 * Remembers for each person how the payment pages of providers should misbehave, and adds the
 * levers that start and end this. Both levers find the person by email and go through
 * `steerProviderPages`. Whoever builds a page asks `pageMishapOf`, which gives undefined while
 * nothing is disturbed.
 */
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { personByEmail } from '../../world/people/people.ts';

/** What a provider's pages do wrong for one person. */
const PAGE_MISHAPS = ['silent', 'repeating', 'leaving', 'other-address'] as const;
/**
 * The type comes from the same list that the lever offers as choices, so a new mishap is added in
 * one place.
 */
export type PageMishap = (typeof PAGE_MISHAPS)[number];

const mishaps = defineState(() => new Map<string, PageMishap>());

export const pageMishapOf = (sandbox: Sandbox, personId: string): PageMishap | undefined =>
  mishaps(sandbox).get(personId);

/** Without a mishap, the pages work again. */
export function steerProviderPages(sandbox: Sandbox, personId: string, mishap?: PageMishap): void {
  // A person has one mishap at a time, and a new one replaces the last.
  if (mishap) mishaps(sandbox).set(personId, mishap);
  else mishaps(sandbox).delete(personId);
}

export function pageMishapLevers(sandbox: Sandbox): void {
  const email = field.email('Person');
  addLever(sandbox, {
    path: '/provider-pages',
    name: 'Disturb payment pages',
    about:
      "A person's payment pages say nothing to the app, say everything twice, leave for another host as soon as they open, or want what is sold at another address than MoonPay's.",
    fields: { email, mishap: field.oneOf('The pages are', PAGE_MISHAPS) },
    run(wish) {
      steerProviderPages(sandbox, personByEmail(sandbox, wish.email).person.id, wish.mishap);
      return { message: `Payment pages of ${wish.email} are ${wish.mishap}.` };
    },
  });
  // It shares its path with the lever above; the method tells them apart.
  addLever(sandbox, {
    path: '/provider-pages',
    method: 'DELETE',
    name: 'Mend payment pages',
    about: "Ends the disturbance of a person's payment pages.",
    fields: { email },
    run(wish) {
      steerProviderPages(sandbox, personByEmail(sandbox, wish.email).person.id);
      return { message: `Payment pages of ${wish.email} work.` };
    },
  });
}
