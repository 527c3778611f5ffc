/*
 * Adds two levers on the same path, told apart by their method: one steers a person's purchases,
 * the other ends that. Both find the person by email and call steerRamp, with a set of wishes or
 * with none. What a wish then does is decided where the steering is read.
 */
import { addLever, field } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { personByEmail } from '../../world/people/people.ts';
import { PAYMENT_ENDS, QUOTE_KINDS, steerRamp } from '../../world/ramp/rampSteering.ts';

/** Levers that make one person's purchases with ordinary money go another way. */
export function rampLevers(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/ramp',
    name: 'Steer card and bank purchases',
    about:
      "Changes where a person seems to be, how their payments end and when the backend hears of them, what the providers' quotes are like, and what their checkouts contain.",
    fields: {
      email: field.email('Person'),
      country: field.optional(field.text('Country', { example: 'DE' })),
      payment: field.optional(field.oneOf('Payments are', PAYMENT_ENDS)),
      heardAfterMs: field.optional(field.number('The backend hears of payments after (ms)')),
      quotes: field.optional(field.oneOf('Quotes are', QUOTE_KINDS)),
      hasUnknownDisclosure: field.optional(field.yesOrNo('MoonPay shows an unknown disclosure')),
      hasUnsafeReturn: field.optional(field.yesOrNo('Checkouts return to an unsafe address')),
      hasForeignPreview: field.optional(field.yesOrNo('Previews stand on a foreign host')),
    },
    run({ email, ...wishes }) {
      // Fields left out are dropped rather than passed on as undefined. A false is kept, so a call
      // with only hasUnsafeReturn set to false gives an object with just that key.
      const given = Object.entries(wishes).filter(([, value]) => value !== undefined);
      steerRamp(sandbox, personByEmail(sandbox, email).person.id, Object.fromEntries(given));
      return { message: `Purchases of ${email} are steered.` };
    },
  });
  addLever(sandbox, {
    path: '/ramp',
    method: 'DELETE',
    name: 'Let card and bank purchases go as usual',
    about: "Ends the steering of a person's purchases.",
    fields: { email: field.email('Person') },
    run({ email }) {
      // Leaving out the wishes is what ends the steering; an empty object would be a different
      // call.
      steerRamp(sandbox, personByEmail(sandbox, email).person.id);
      return { message: `Purchases of ${email} go as usual.` };
    },
  });
}
