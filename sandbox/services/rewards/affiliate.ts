import {
  backend,
  bodyOf,
  digest,
  type Json,
  needText,
  notFound,
  pageOf,
  Refusal,
  stableId,
} from '../../api.ts';
import { defineState, type Sandbox } from '../../sandbox.ts';
import { addressesOf } from '../../world/money/holdings.ts';
import { type Person, personByEmail, personById, requireCaller } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';

const DAY = 86_400_000;
const MIN_PAYOUT = 10;
const KICKBACK = 0.1;

interface Commission {
  id: string;
  level: number;
  source: string;
  status: 'available' | 'pending' | 'paid';
  amount: number;
  userName: string;
  createdAt: string;
}

interface Affiliate {
  vanityCode?: string;
  referrerId?: string;
  referrals: { userName: string; joinedAt: string; volumeUsd: number }[];
  commissions: Commission[];
  payouts: { id: string; amount: number; status: string; createdAt: string }[];
}

const affiliates = defineState(() => ({
  people: new Map<string, Affiliate>(),
  codes: new Map<string, string>(),
}));

const FRIENDS = ['mira', 'tomasz', 'yuki'];
const referralCode = (person: Person) => `NUV${digest('referral', person.id).slice(0, 5).toUpperCase()}`;

/** Three friends came some weeks ago; what they paid in fees is where the commissions come from. */
function affiliateOf(sandbox: Sandbox, person: Person): Affiliate {
  const { people, codes } = affiliates(sandbox);
  const known = people.get(person.id);
  if (known) return known;
  const dayBefore = (days: number) => new Date(sandbox.now() - days * DAY).toISOString();
  const fresh: Affiliate = {
    referrals: FRIENDS.map((userName, index) => ({
      userName,
      joinedAt: dayBefore(40 - index * 9),
      volumeUsd: 900 + index * 350,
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
  codes.set(referralCode(person), person.id);
  return fresh;
}

const sumOf = (commissions: readonly Commission[], ...statuses: Commission['status'][]): number =>
  Number(
    commissions
      .filter(({ status }) => statuses.length === 0 || statuses.includes(status))
      .reduce((sum, { amount }) => sum + amount, 0)
      .toFixed(2),
  );

export function affiliate(sandbox: Sandbox): void {
  const nextBatchDate = () => new Date((Math.floor(sandbox.now() / (7 * DAY)) + 1) * 7 * DAY).toISOString();

  /** A friend may be named once, and nobody is their own friend. */
  const attribute = (person: Person, code: string): string | undefined => {
    const mine = affiliateOf(sandbox, person);
    const referrerId = affiliates(sandbox).codes.get(code.trim().toUpperCase());
    if (mine.referrerId) return 'You already have a referrer';
    if (!referrerId) return 'Invalid referral code';
    if (referrerId === person.id) return 'You cannot refer yourself';
    mine.referrerId = referrerId;
    return undefined;
  };

  backend(sandbox, (routes) => {
    // A code that everybody can try.
    const host = personByEmail(sandbox, 'host@nuvra.example').person;
    affiliateOf(sandbox, host);
    affiliates(sandbox).codes.set('WELCOME', host.id);
    profileOf(sandbox, host).userName = 'nuvra';

    routes.get('/affiliate/profile', (c) => {
      const person = requireCaller(sandbox, c);
      const { vanityCode } = affiliateOf(sandbox, person);
      const profile = { referralCode: referralCode(person), ...(vanityCode && { vanityCode }) };
      return c.json({ success: true, profile, tier: { name: 'Silver', rate: 0.15 } });
    });
    routes.get('/affiliate/summary', (c) => {
      const { commissions } = affiliateOf(sandbox, requireCaller(sandbox, c));
      return c.json({
        success: true,
        available: sumOf(commissions, 'available'),
        pending: sumOf(commissions, 'pending'),
        lifetime: sumOf(commissions),
        minPayout: MIN_PAYOUT,
        nextBatchDate: nextBatchDate(),
      });
    });
    routes.get('/affiliate/program', (c) =>
      c.json({
        success: true,
        tiers: ['Bronze', 'Silver', 'Gold'].map((name, index) => ({
          name,
          rate: 0.1 + index * 0.05,
          minReferrals: index * 3,
        })),
        levels: [1, 0.3, 0.1],
        minPayout: MIN_PAYOUT,
        kickbackRate: KICKBACK,
      }),
    );
    routes.get('/affiliate/commissions', (c) => {
      const { level, source, status } = c.req.query();
      const matching = affiliateOf(sandbox, requireCaller(sandbox, c)).commissions.filter(
        (one) =>
          (!level || one.level === Number(level)) &&
          (!source || one.source === source) &&
          (!status || one.status === status),
      );
      const { items, pagination } = pageOf(c, matching);
      return c.json({ success: true, commissions: items, pagination });
    });
    routes.get('/affiliate/referrals', (c) => {
      const { items, pagination } = pageOf(c, affiliateOf(sandbox, requireCaller(sandbox, c)).referrals);
      return c.json({ success: true, referrals: items, pagination });
    });
    routes.get('/affiliate/referral-stats', (c) => {
      const { referrals, commissions } = affiliateOf(sandbox, requireCaller(sandbox, c));
      const volumeUsd = referrals.reduce((sum, one) => sum + one.volumeUsd, 0);
      return c.json({
        success: true,
        total: referrals.length,
        active: referrals.length,
        volumeUsd,
        earned: sumOf(commissions),
      });
    });
    routes.post('/affiliate/claim', (c) => {
      const person = requireCaller(sandbox, c);
      const mine = affiliateOf(sandbox, person);
      const amount = sumOf(mine.commissions, 'available');
      if (amount < MIN_PAYOUT) {
        throw new Refusal(422, 'BELOW_MINIMUM', `You can claim from $${MIN_PAYOUT} on.`);
      }
      for (const commission of mine.commissions)
        if (commission.status === 'available') commission.status = 'paid';
      const createdAt = new Date(sandbox.now()).toISOString();
      const payout = {
        id: stableId('payout', person.id, mine.payouts.length),
        amount,
        status: 'queued',
        createdAt,
      };
      mine.payouts.unshift(payout);
      const wallet = addressesOf(sandbox, person.id).solana;
      return c.json({ success: true, payout: { ...payout, wallet, paidOn: nextBatchDate() } });
    });
    routes.get('/affiliate/payouts', (c) => {
      const status = c.req.query('status');
      const { payouts } = affiliateOf(sandbox, requireCaller(sandbox, c));
      const { items, pagination } = pageOf(
        c,
        payouts.filter((payout) => !status || payout.status === status),
      );
      return c.json({ success: true, payouts: items, pagination });
    });
    routes.get('/affiliate/payout/:id', (c) => {
      const { payouts } = affiliateOf(sandbox, requireCaller(sandbox, c));
      const payout = payouts.find(({ id }) => id === c.req.param('id'));
      if (!payout) throw notFound('This payout');
      return c.json({ success: true, payout });
    });
    routes.get('/affiliate/leaderboard', (c) => {
      const rows: Json[] = FRIENDS.map((userName, index) => ({
        rank: index + 1,
        userName,
        earned: 1200 - index * 310,
      }));
      const { items, pagination } = pageOf(c, rows);
      return c.json({ success: true, leaderboard: items, pagination });
    });
    routes.get('/affiliate/campaigns', (c) =>
      c.json({
        success: true,
        campaigns: [{ id: 'autumn', title: 'Double commissions in autumn', status: 'active' }],
      }),
    );
    routes.post('/affiliate/vanity-code', async (c) => {
      const person = requireCaller(sandbox, c);
      const code = needText(await bodyOf(c), 'code')
        .trim()
        .toUpperCase();
      const { codes } = affiliates(sandbox);
      if (!/^[A-Z0-9]{4,16}$/.test(code))
        throw new Refusal(400, 'INVALID_CODE', 'Use 4 to 16 letters and digits.');
      if ((codes.get(code) ?? person.id) !== person.id)
        throw new Refusal(409, 'CODE_TAKEN', 'This code is taken.');
      affiliateOf(sandbox, person).vanityCode = code;
      codes.set(code, person.id);
      return c.json({ success: true, vanityCode: code });
    });
    routes.post('/affiliate/attribute', async (c) => {
      const message = attribute(requireCaller(sandbox, c), needText(await bodyOf(c), 'code'));
      return c.json({ success: !message, ...(message && { message }) });
    });
    routes.get('/affiliate/check', (c) => {
      const { referrerId } = affiliateOf(sandbox, requireCaller(sandbox, c));
      const referrer = personById(sandbox, referrerId ?? '');
      const referrerUsername = referrer ? profileOf(sandbox, referrer).userName || 'A friend' : null;
      return c.json({
        success: true,
        isReferred: Boolean(referrerId),
        referrerUsername,
        kickbackRate: referrerId ? KICKBACK : 0,
      });
    });
    routes.post('/affiliate/add-retroactive', async (c) => {
      const message = attribute(requireCaller(sandbox, c), needText(await bodyOf(c), 'referrerCode'));
      return c.json({ success: !message, ...(message && { message }) });
    });
  });
}
