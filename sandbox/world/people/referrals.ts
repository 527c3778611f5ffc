/*
 * Keeps the referral programme: who brought whom, what their trades earn and how that is paid out.
 * A person's record is made when first needed, with sample friends and commissions, and its code
 * goes into a shared table from code to person id. `attribute` links two records, after which
 * `countReferredTrade` can book commissions for the referrer. `claimCommissions` bundles what is
 * available into a queued payout, and `payCommissions` credits it once its date has come.
 */
import { digest, Refusal, stableId } from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { credit } from '../money/holdings.ts';
import { LISTED_TOKENS } from '../tokens/catalogue.ts';
import { type Person, personById } from './people.ts';
import { profileOf } from './profiles.ts';

/**
 * In milliseconds, like `sandbox.now()`.
 */
const DAY = 86_400_000;
const WEEK = 7 * DAY;
export const MIN_PAYOUT = 10;
/** Of what a friend trades. */
const COMMISSION = 0.005;

interface Commission {
  id: string;
  level: number;
  source: string;
  /**
   * Only `available` ones can be claimed. `paid` is set at the claim, before the payout itself has
   * gone out.
   */
  status: 'available' | 'pending' | 'paid';
  amount: number;
  userName: string;
  /** Of a friend who has an account here. */
  friendId?: string;
  createdAt: string;
}

interface Friend {
  /** Those without one came before this world began. */
  personId?: string;
  userName: string;
  joinedAt: string;
  tradeCount: number;
  volume: number;
}

interface Payout {
  id: string;
  amount: number;
  status: 'queued' | 'paid';
  createdAt: string;
  paidOn: string;
}

interface Affiliate {
  vanityCode?: string;
  referrerId?: string;
  friends: Friend[];
  commissions: Commission[];
  payouts: Payout[];
}

/**
 * `people` is keyed by person id. Several codes may lead to one person, since `giveCode` leaves
 * earlier ones in place.
 */
const affiliates = defineState(() => ({
  people: new Map<string, Affiliate>(),
  codes: new Map<string, string>(),
}));

export const FRIENDS = ['mira', 'tomasz', 'yuki'];
/** Codes that differ only in the case of a letter are different ones. */
export const referralCodeOf = ({ id }: Person) => `Nuv${digest('referral', id).slice(0, 5)}`;

/** Three friends came some weeks ago; what they paid in fees is where the first commissions come from. */
export function affiliateOf(sandbox: Sandbox, person: Person): Affiliate {
  const { people } = affiliates(sandbox);
  const known = people.get(person.id);
  if (known) return known;
  const dayBefore = (days: number) => new Date(sandbox.now() - days * DAY).toISOString();
  // The formulas give fixed figures: mira joined 40 days ago with 8 trades, yuki 22 days ago with
  // 18. Of the 24 commissions the four newest are pending; the other twenty add up to $17.00, so a
  // new person is already above `MIN_PAYOUT`.
  const fresh: Affiliate = {
    friends: FRIENDS.map((userName, index) => ({
      userName,
      joinedAt: dayBefore(40 - index * 9),
      tradeCount: 8 + index * 5,
      volume: 900 + index * 350,
    })),
    commissions: Array.from({ length: 24 }, (_, index) => ({
      id: stableId('commission', person.id, index),
      level: (index % 3) + 1,
      source: index % 2 === 0 ? 'prediction' : 'swap',
      status: index < 4 ? 'pending' : 'available',
      amount: Number((0.4 + (index % 7) * 0.15).toFixed(2)),
      userName: FRIENDS[index % FRIENDS.length] ?? '',
      createdAt: dayBefore(index + 1),
    })),
    payouts: [],
  };
  people.set(person.id, fresh);
  giveCode(sandbox, referralCodeOf(person), person);
  return fresh;
}

/** From now on, the code leads to this person. */
export function giveCode(sandbox: Sandbox, code: string, person: Person): void {
  const { codes } = affiliates(sandbox);
  // An unused code counts as the person's own, so giving somebody the same code twice does no
  // harm.
  if ((codes.get(code) ?? person.id) !== person.id) {
    throw new Refusal(409, 'CODE_TAKEN', 'This code is taken.');
  }
  codes.set(code, person.id);
}

/**
 * Rounded to cents because adding fractions in floating point leaves tiny errors. An empty list
 * gives 0.
 */
export const sumOf = (commissions: readonly Commission[]): number =>
  Number(commissions.reduce((sum, { amount }) => sum + amount, 0).toFixed(2));

/** Somebody was brought by the code's owner. That happens once, and nobody brings themselves. */
export function attribute(sandbox: Sandbox, person: Person, code: string): void {
  // Comes before the lookup because it also enters the person's own code: using that one is then
  // answered as a self-referral, not as an unknown code.
  const mine = affiliateOf(sandbox, person);
  const referrer = personById(sandbox, affiliates(sandbox).codes.get(code) ?? '');
  if (mine.referrerId) throw new Refusal(409, 'ALREADY_REFERRED', 'You are already referred.');
  if (!referrer) throw new Refusal(404, 'INVALID_CODE', 'Invalid referral code');
  if (referrer.id === person.id) throw new Refusal(400, 'SELF_REFERRAL', 'You cannot refer yourself');
  mine.referrerId = referrer.id;
  // The name stays empty here; `friendsOf` reads the current one from the profile.
  affiliateOf(sandbox, referrer).friends.unshift({
    personId: person.id,
    userName: '',
    joinedAt: new Date(sandbox.now()).toISOString(),
    tradeCount: 0,
    volume: 0,
  });
}

/** The friends of a person as others are told of them. */
export function friendsOf(sandbox: Sandbox, person: Person) {
  const { friends, commissions } = affiliateOf(sandbox, person);
  return friends.map(({ personId, userName, ...friend }) => {
    const account = personById(sandbox, personId ?? '');
    // Friends with an account are matched by id, the sample ones by name among commissions without
    // a `friendId`. Somebody who calls themselves "mira" is thus not mixed up with the sample
    // friend. Every status counts: the sample mira's eight commissions make 6.35.
    const earned = commissions.filter((one) =>
      personId ? one.friendId === personId : !one.friendId && one.userName === userName,
    );
    return {
      ...friend,
      userName: account ? profileOf(sandbox, account).userName : userName,
      commissionEarned: sumOf(earned),
    };
  });
}

/** Whoever brought this person earns by their trade. */
export function countReferredTrade(sandbox: Sandbox, personId: string, source: string, usd: number): void {
  const { people } = affiliates(sandbox);
  // Reads the map directly instead of through `affiliateOf`, so a trade by somebody without a
  // referrer creates no record.
  const referrer = people.get(people.get(personId)?.referrerId ?? '');
  const friend = referrer?.friends.find((one) => one.personId === personId);
  const person = personById(sandbox, personId);
  if (!referrer || !friend || !person) return;
  // Raised before the commission is made, because the count goes into its id and has to differ
  // from trade to trade.
  friend.tradeCount += 1;
  friend.volume += usd;
  // A trade of $250 earns 1.25; one of $0.50 rounds to 0 but is still listed.
  referrer.commissions.unshift({
    id: stableId('commission', personId, friend.tradeCount),
    level: 1,
    source,
    status: 'pending',
    amount: Number((usd * COMMISSION).toFixed(2)),
    userName: profileOf(sandbox, person).userName,
    friendId: personId,
    createdAt: new Date(sandbox.now()).toISOString(),
  });
}

/**
 * Weeks are counted from the Unix epoch, a Thursday, so batches fall on Thursdays at 00:00 UTC. At
 * exactly that moment the answer is already the following week.
 */
export const nextBatchDate = (sandbox: Sandbox) =>
  new Date((Math.floor(sandbox.now() / WEEK) + 1) * WEEK).toISOString();

/** Takes all that is available into the next batch. */
export function claimCommissions(sandbox: Sandbox, person: Person): Payout {
  const mine = affiliateOf(sandbox, person);
  const available = mine.commissions.filter(({ status }) => status === 'available');
  const amount = sumOf(available);
  if (amount < MIN_PAYOUT) {
    throw new Refusal(422, 'BELOW_MINIMUM', `You can claim from $${MIN_PAYOUT} on.`);
  }
  // Marked at once, so that a second claim cannot take the same commissions again.
  for (const commission of available) commission.status = 'paid';
  const payout: Payout = {
    id: stableId('payout', person.id, mine.payouts.length),
    amount,
    status: 'queued',
    createdAt: new Date(sandbox.now()).toISOString(),
    paidOn: nextBatchDate(sandbox),
  };
  mine.payouts.unshift(payout);
  return payout;
}

/** Pays, in USDC on Solana, what was claimed and is due by this time. Answers how many payouts that were. */
export function payCommissions(sandbox: Sandbox, due = sandbox.now()): number {
  const usdc = LISTED_TOKENS.find(({ chainID, symbol }) => chainID === 'solana' && symbol === 'USDC');
  if (!usdc) throw new Error('USDC is no longer listed on Solana');
  let count = 0;
  for (const [personId, { payouts }] of affiliates(sandbox).people) {
    for (const payout of payouts) {
      // Skipping paid ones makes repeated calls harmless. A later `due` settles batches ahead of
      // the sandbox's clock.
      if (payout.status === 'paid' || Date.parse(payout.paidOn) > due) continue;
      payout.status = 'paid';
      // USDC has six decimals, so a cent is 10,000 units: 17.00 becomes 1700 cents, then
      // 17,000,000. Rounding comes first because 1.15 * 100 falls just short of 115 and `BigInt`
      // throws on fractions.
      credit(sandbox, personId, usdc, BigInt(Math.round(payout.amount * 100)) * 10_000n);
      count += 1;
    }
  }
  return count;
}
