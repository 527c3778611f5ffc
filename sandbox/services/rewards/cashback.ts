/*
 * Keeps one cashback offer for each trader and pays it in USDC some seconds after it is claimed.
 * The claim route stamps claimedAt, and settle later stamps paidAt and credits the money; the
 * tick, the steering lever and each answer all call settle, so whichever comes first pays. The
 * condition is what a lever has set, while the state shown to clients is worked out from it and
 * the times. A new offer replaces the old one under a higher round.
 */
import { backend, type Json, Refusal } from '../../api.ts';
import { addLever, field } from '../../levers.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { addressesOf, credit, transactionHash } from '../../world/money/holdings.ts';
import { personByEmail, requireCaller } from '../../world/people/people.ts';
import { LISTED_TOKENS } from '../../world/tokens/catalogue.ts';

const USD = 25;
const OPEN_FOR = 14 * 86_400_000;
/** The treasury pays within seconds after the claim. */
const DELIVERED_AFTER = 6000;

const CONDITIONS = [
  'usual',
  'held-up',
  'payout-failed',
  'delivered',
  'expired',
  'ineligible',
  'no-offer',
] as const;

/** What the treasury has for one trader. */
interface Cashback {
  condition: (typeof CONDITIONS)[number];
  /** Tells one offer's payout from the next one's. */
  round: number;
  expiresAt: number;
  /**
   * Claimed without paidAt means the payout is under way. paidAt is never set alone, as settle
   * does nothing before a claim.
   */
  claimedAt?: number;
  paidAt?: number;
}

const offers = defineState(() => new Map<string, Cashback>());

/**
 * Makes the offer at the first look, so merely asking for it starts the 14 days.
 */
export function cashbackOf(sandbox: Sandbox, personId: string): Cashback {
  const known = offers(sandbox).get(personId);
  if (known) return known;
  const fresh: Cashback = { condition: 'usual', round: 1, expiresAt: sandbox.now() + OPEN_FOR };
  offers(sandbox).set(personId, fresh);
  return fresh;
}

/** Pays what is due, once. */
function settle(sandbox: Sandbox, personId: string): Cashback {
  const mine = cashbackOf(sandbox, personId);
  const { claimedAt, paidAt, condition } = mine;
  // The second test is what keeps the payment to one, however often settle is called.
  if (claimedAt === undefined || paidAt !== undefined) return mine;
  // The claim stays open meanwhile. Once the condition is back to usual, the wait still counts
  // from the first claim, so the payment may come at once.
  if (condition === 'held-up' || condition === 'payout-failed') return mine;
  // Claimed at 10000, it is paid from 16000 on; delivered skips the wait.
  if (condition !== 'delivered' && sandbox.now() - claimedAt < DELIVERED_AFTER) return mine;
  const usdc = LISTED_TOKENS.find(({ chainID, symbol }) => chainID === 'solana' && symbol === 'USDC');
  // Thrown before paidAt is set, so the offer is not marked as paid when the token cannot be
  // found.
  if (!usdc) throw new Error('USDC is not listed on Solana');
  mine.paidAt = sandbox.now();
  // USDC has 6 decimals, so 25 dollars are 25000000 units.
  credit(sandbox, personId, usdc, BigInt(USD) * 1_000_000n);
  return mine;
}

/**
 * The order of the tests matters: a payment or claim outranks condition and date, so an offer that
 * runs out after its claim still shows as processing. The last millisecond counts as expired.
 */
function stateOf(sandbox: Sandbox, { condition, claimedAt, paidAt, expiresAt }: Cashback): string {
  if (paidAt !== undefined) return 'claimed';
  if (claimedAt !== undefined) return 'processing';
  if (condition === 'ineligible') return 'ineligible';
  return expiresAt <= sandbox.now() ? 'expired' : 'eligible';
}

function answer(sandbox: Sandbox, personId: string): Json {
  // Settled first, so a payout that is due by now is already in this answer.
  const mine = settle(sandbox, personId);
  const { condition, round, expiresAt, claimedAt, paidAt } = mine;
  if (condition === 'no-offer') return { offer: null };
  // Worked out in any case but sent only after a claim. Until payment it is pending, or failed if
  // a lever says so; afterwards it is completed, and its time or hash may be missing.
  const payout =
    paidAt === undefined
      ? { status: condition === 'payout-failed' ? 'failed' : 'pending' }
      : {
          status: 'completed',
          ...withGaps(
            {
              completedAt: new Date(paidAt).toISOString(),
              txHash: transactionHash('solana', 'cashback', personId, round),
            },
            `${personId}/${round}`,
            { completedAt: undefined, txHash: undefined },
          ),
        };
  return {
    offer: {
      state: stateOf(sandbox, mine),
      amountUsd: USD,
      title: 'Cashback for your trades',
      message: 'Thank you for trading with us. This is yours.',
      wallet: addressesOf(sandbox, personId).solana,
      expiresAt: new Date(expiresAt).toISOString(),
      ...(claimedAt !== undefined && { payout }),
    },
  };
}

/** USDC that the treasury offers to a trader, and pays to their Solana wallet. */
export function cashback(sandbox: Sandbox): void {
  sandbox.onTick(1000, () => {
    // The keys are people who have an offer already, so settle adds none to the map during the
    // loop.
    for (const personId of offers(sandbox).keys()) settle(sandbox, personId);
  });

  addLever(sandbox, {
    path: '/cashback',
    name: 'Steer a cashback',
    about: 'Holds up, fails or hurries the payout, or spoils the offer; "usual" lets it go on.',
    fields: { email: field.email('Trader'), condition: field.oneOf('Condition', CONDITIONS) },
    run({ email, condition }) {
      const { id } = personByEmail(sandbox, email).person;
      const mine = cashbackOf(sandbox, id);
      mine.condition = condition;
      // Moves the end to now, which stateOf already counts as expired. Going back to usual does
      // not restore the old date; a new offer does.
      if (condition === 'expired') mine.expiresAt = sandbox.now();
      // Claims on the trader's behalf if they have not, and keeps an earlier claim's time. The
      // settle below then pays without a wait.
      if (condition === 'delivered') mine.claimedAt ??= sandbox.now();
      settle(sandbox, id);
      return { message: `The cashback of ${email} is ${condition}.` };
    },
  });
  addLever(sandbox, {
    path: '/cashback/offers',
    name: 'Offer a new cashback',
    about: `Offers somebody another $${USD}.`,
    fields: { email: field.email('Trader') },
    run({ email }) {
      const { id } = personByEmail(sandbox, email).person;
      // A trader without an offer is given round 1 by this look, so the new one is round 2.
      const round = cashbackOf(sandbox, id).round + 1;
      // A fresh object has neither claimedAt nor paidAt, which is what lets the trader claim
      // again.
      offers(sandbox).set(id, { condition: 'usual', round, expiresAt: sandbox.now() + OPEN_FOR });
      return { message: `${email} can claim $${USD}.` };
    },
  });

  backend(sandbox, (routes) => {
    routes.get('/rewards/trader-cashback', (c) => c.json(answer(sandbox, requireCaller(sandbox, c).id)));
    routes.post('/rewards/trader-cashback/claim', (c) => {
      const { id } = requireCaller(sandbox, c);
      const mine = cashbackOf(sandbox, id);
      // Tested first because a claimed offer is no longer eligible either, and would otherwise be
      // refused as unavailable.
      if (mine.claimedAt !== undefined) {
        throw new Refusal(409, 'ALREADY_CLAIMED', 'This cashback was claimed before.');
      }
      // no-offer needs its own test: stateOf does not know it and would call such an offer
      // eligible until it runs out.
      if (mine.condition === 'no-offer' || stateOf(sandbox, mine) !== 'eligible') {
        throw new Refusal(410, 'NOT_AVAILABLE', 'This cashback is no longer available.');
      }
      mine.claimedAt = sandbox.now();
      return c.json(answer(sandbox, id));
    });
  });
}
