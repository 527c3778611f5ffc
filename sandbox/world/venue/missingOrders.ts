/*
 * Picks how to report a missing order from the habits an email has: an empty success, a thrown
 * refusal or, without such a habit, the usual not-found.
 */
import { notFound, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { type Habit, hasHabit } from '../money/habits.ts';
import { hashText } from '../noise.ts';

const ANSWERS = {
  'missing-order-is-null': () => Response.json(null),
  'missing-order-is-nothing': () => new Response(null, { status: 204 }),
  'missing-order-is-a-bad-request': () => {
    throw new Refusal(400, 'INVALID_REQUEST', 'Invalid order id');
  },
} satisfies Partial<Record<Habit, () => Response>>;
const HABITS = Object.keys(ANSWERS) as (keyof typeof ANSWERS)[];

/** Servers have their own ways to say that somebody has no such order. */
export function answerWithoutOrder(sandbox: Sandbox, email: string): Response {
  const habits = HABITS.filter((habit) => hasHabit(sandbox, habit, email));
  // With no habits the remainder by zero is NaN, which indexes nothing, so `habit` is undefined.
  // With two, a hash of 5 picks the second.
  const habit = habits[hashText(email) % habits.length];
  if (!habit) throw notFound('This order');
  return ANSWERS[habit]();
}
