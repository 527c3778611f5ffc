/*
 * Serves the referral programme: codes, friends brought, commissions and payouts. The lasting
 * state is reached through affiliateOf, and the routes mostly find the caller and then filter, sum
 * or page what it holds. Money moves in two steps: a person claims commissions through a route,
 * and payCommissions later pays the claims, from a tick or at once from the lever. A code reaches
 * attribute by two routes, which differ in how they report a refusal.
 */
import { backend, bodyOf, type Json, needText, notFound, pageOf, Refusal } from '../../api.ts';
import { addLever } from '../../levers.ts';
import type { Sandbox } from '../../sandbox.ts';
import { withGaps } from '../../world/gaps.ts';
import { addressesOf } from '../../world/money/holdings.ts';
import { personByEmail, personById, requireCaller } from '../../world/people/people.ts';
import { profileOf } from '../../world/people/profiles.ts';
import {
  affiliateOf,
  attribute,
  claimCommissions,
  FRIENDS,
  friendsOf,
  giveCode,
  MIN_PAYOUT,
  nextBatchDate,
  payCommissions,
  referralCodeOf,
  sumOf,
} from '../../world/people/referrals.ts';

const KICKBACK = 0.1;
/**
 * Gives rates of 0.1, 0.15, 0.2, 0.25 and 0.3 from 0, 3, 6, 9 and 12 friends. Rounding is needed
 * because 0.1 + 4 * 0.05 comes out as 0.30000000000000004. The tiers must stay in rising order for
 * the search in the profile route.
 */
const TIERS = ['Bronze', 'Silver', 'Gold', 'Diamond', 'Apex'].map((name, index) => ({
  name,
  rate: Number((0.1 + index * 0.05).toFixed(2)),
  minReferrals: index * 3,
}));

/** Friends that people bring, and what they earn by it. */
export function affiliate(sandbox: Sandbox): void {
  addLever(sandbox, {
    path: '/affiliate/payouts',
    name: 'Pay commissions',
    about: 'Pays what was claimed at once, without waiting for the weekly batch.',
    fields: {},
    run() {
      // The tick below leaves the second argument out and so keeps to the batch; Infinity lifts
      // that wait.
      return { message: `Payouts made: ${payCommissions(sandbox, Number.POSITIVE_INFINITY)}.` };
    },
  });
  sandbox.onTick(60_000, () => payCommissions(sandbox));

  backend(sandbox, (routes) => {
    // A code that everybody can try.
    const host = personByEmail(sandbox, 'host@nuvra.example').person;
    affiliateOf(sandbox, host);
    giveCode(sandbox, 'Welcome', host);
    // Relies on profileOf returning the stored profile itself. The check route shows this name to
    // people who used the code.
    profileOf(sandbox, host).userName = 'nuvra';

    routes.get('/affiliate/profile', (c) => {
      const person = requireCaller(sandbox, c);
      const { vanityCode, friends } = affiliateOf(sandbox, person);
      const profile = { referralCode: referralCodeOf(person), ...(vanityCode && { vanityCode }) };
      // Takes the highest tier whose threshold is met: 7 friends pass 0, 3 and 6 but not 9, which
      // makes Gold at 0.2. Bronze asks for none, so a tier is found for everybody and the empty
      // object only satisfies the types.
      const { name, rate } = TIERS.findLast(({ minReferrals }) => friends.length >= minReferrals) ?? {};
      return c.json({ success: true, profile, tier: { name, rate } });
    });
    routes.get('/affiliate/summary', (c) => {
      const person = requireCaller(sandbox, c);
      const { commissions } = affiliateOf(sandbox, person);
      // Of what there is none, nothing is said.
      const sumIn = (state: string) =>
        sumOf(commissions.filter(({ status }) => status === state)) || undefined;
      // JSON leaves out keys that are undefined, so a client finds available, pending or lifetime
      // missing when there is nothing to add up.
      const summary = {
        success: true,
        available: sumIn('available'),
        pending: sumIn('pending'),
        lifetime: sumOf(commissions) || undefined,
        minPayout: MIN_PAYOUT,
        nextBatchDate: nextBatchDate(sandbox),
      };
      // The last argument names what may be missing, here only the date of the next batch.
      return c.json(withGaps(summary, person.id, { nextBatchDate: undefined }));
    });
    routes.get('/affiliate/program', (c) =>
      c.json({
        success: true,
        tiers: TIERS,
        levels: [1, 0.3, 0.1],
        minPayout: MIN_PAYOUT,
        kickbackRate: KICKBACK,
      }),
    );
    routes.get('/affiliate/commissions', (c) => {
      const { level, source, status } = c.req.query();
      // A filter that is not given lets everything through, and those given must all match. Query
      // values are strings, hence the conversion of level before comparing.
      const matching = affiliateOf(sandbox, requireCaller(sandbox, c)).commissions.filter(
        (one) =>
          (!level || one.level === Number(level)) &&
          (!source || one.source === source) &&
          (!status || one.status === status),
      );
      // Paging comes after filtering, so the pages are cut from the matching commissions only.
      const { items, pagination } = pageOf(c, matching);
      return c.json({ success: true, commissions: items, pagination });
    });
    routes.get('/affiliate/referrals', (c) => {
      const { items, pagination } = pageOf(c, friendsOf(sandbox, requireCaller(sandbox, c)));
      return c.json({ success: true, referrals: items, pagination });
    });
    routes.get('/affiliate/referral-stats', (c) => {
      const person = requireCaller(sandbox, c);
      // Friends who never traded count in the total but not as active.
      const friends = friendsOf(sandbox, person);
      return c.json({
        success: true,
        total: friends.length,
        active: friends.filter(({ tradeCount }) => tradeCount > 0).length,
        volumeUsd: friends.reduce((sum, { volume }) => sum + volume, 0),
        earned: sumOf(affiliateOf(sandbox, person).commissions),
      });
    });
    routes.post('/affiliate/claim', (c) => {
      const person = requireCaller(sandbox, c);
      // This only makes the payout, which is paid later. The wallet is added for the answer from
      // the caller's Solana address.
      const payout = claimCommissions(sandbox, person);
      return c.json({
        success: true,
        payout: { ...payout, wallet: addressesOf(sandbox, person.id).solana },
      });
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
      // Looks among the caller's own payouts, so the id of somebody else's gives the same answer
      // as an unknown one.
      const payout = payouts.find(({ id }) => id === c.req.param('id'));
      if (!payout) throw notFound('This payout');
      return c.json({ success: true, payout });
    });
    routes.get('/affiliate/leaderboard', (c) => {
      // These rows are made up from the fixed list of names and have nothing to do with stored
      // commissions: 1200, then 890, then 580, falling by 310 each time.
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
      const code = needText(await bodyOf(c), 'code');
      // Anchored at both ends, so a single space or hyphen is enough to refuse the code. It runs
      // before anything is written.
      if (!/^[A-Za-z0-9]{4,16}$/.test(code))
        throw new Refusal(400, 'INVALID_CODE', 'Use 4 to 16 letters and digits.');
      giveCode(sandbox, code, person);
      // Comes after giveCode, so if that throws, the profile goes on showing the former code.
      affiliateOf(sandbox, person).vanityCode = code;
      return c.json({ success: true, vanityCode: code });
    });
    routes.post('/affiliate/attribute', async (c) => {
      // A refusal is not caught here and goes out as an error, unlike in add-retroactive below.
      attribute(sandbox, requireCaller(sandbox, c), needText(await bodyOf(c), 'code'));
      return c.json({ success: true });
    });
    routes.get('/affiliate/check', (c) => {
      const { referrerId } = affiliateOf(sandbox, requireCaller(sandbox, c));
      const referrer = personById(sandbox, referrerId ?? '');
      // Gives the user name, or "A friend" when the referrer has none, or null when no referrer is
      // found. The two fields below go by the referrer's id instead.
      const referrerUsername = referrer ? profileOf(sandbox, referrer).userName || 'A friend' : null;
      return c.json({
        success: true,
        isReferred: Boolean(referrerId),
        referrerUsername,
        kickbackRate: referrerId ? KICKBACK : 0,
      });
    });
    // A refused code is an answer here, not an error.
    routes.post('/affiliate/add-retroactive', async (c) => {
      const person = requireCaller(sandbox, c);
      // Stays outside the try, so a missing code is still an error and not a polite answer.
      const code = needText(await bodyOf(c), 'referrerCode');
      try {
        attribute(sandbox, person, code);
      } catch (error) {
        // Only refusals become an answer. Other errors are thrown on, or a breakdown would look to
        // the client like a bad code.
        if (!(error instanceof Refusal)) throw error;
        return c.json({ success: false, message: error.message });
      }
      return c.json({ success: true });
    });
  });
}
