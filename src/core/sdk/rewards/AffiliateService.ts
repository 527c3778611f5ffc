/*
 * Reads and changes a person's referrals, commissions and payouts over REST. Most answers are
 * passed on as unknown. The referral calls that the app relies on for fields are read by a schema,
 * and setVanityCode checks for a refusal hidden in a success. Missing payouts become an empty
 * list.
 */
import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { Figure, FilledText, maybe, plainObject } from '@/core/schemas';
import { BaseService } from '../BaseService';
import { orNoneYet, readAccepted, readAnswer } from '../readAnswer';

type Page = { page?: number; limit?: number };

/** Whether somebody was brought by a friend, and what that gives them. */
const ReferralAttribution = plainObject({
  success: maybe(v.boolean()),
  isReferred: maybe(v.boolean()),
  referrerUsername: maybe(v.nullable(FilledText)),
  kickbackRate: Figure,
});
/**
 * Shares its name with the schema above; the type is exported, the schema stays in here.
 */
export type ReferralAttribution = v.InferOutput<typeof ReferralAttribution>;

/** `message` says why a code was refused. */
const Attributed = plainObject({ success: maybe(v.boolean()), message: maybe(FilledText) });
type Attributed = v.InferOutput<typeof Attributed>;

/** Friends that people bring, and what they earn by it. */
export class AffiliateService extends BaseService {
  getProfile(): Promise<unknown> {
    return this.get('/affiliate/profile');
  }

  getSummary(): Promise<unknown> {
    return this.get('/affiliate/summary');
  }

  getProgram(): Promise<unknown> {
    return this.get('/affiliate/program');
  }

  getCommissions(
    filter: Page & { level?: number | string; source?: string; status?: string } = {},
  ): Promise<unknown> {
    return this.get('/affiliate/commissions', { params: filter });
  }

  getReferrals(filter: Page = {}): Promise<unknown> {
    return this.get('/affiliate/referrals', { params: filter });
  }

  getReferralStats(): Promise<unknown> {
    return this.get('/affiliate/referral-stats');
  }

  claim(): Promise<unknown> {
    return this.post('/affiliate/claim', {});
  }

  async getPayouts(filter: Page & { status?: string } = {}): Promise<unknown> {
    // Only a 404 or an empty answer turns into the empty list; other failures still reach the
    // caller.
    return (await orNoneYet(this.get('/affiliate/payouts', { params: filter }))) ?? { payouts: [] };
  }

  getPayoutStatus(payoutId: string): Promise<unknown> {
    return this.get(`/affiliate/payout/${segment(payoutId)}`);
  }

  getLeaderboard(filter: { period?: string; limit?: number; offset?: number } = {}): Promise<unknown> {
    return this.get('/affiliate/leaderboard', { params: filter });
  }

  getCampaigns(): Promise<unknown> {
    return this.get('/affiliate/campaigns');
  }

  async setVanityCode(code: string): Promise<unknown> {
    // A body with success false is thrown as an error, so a caller that gets a value need not look
    // for a refusal.
    return readAccepted(await this.post('/affiliate/vanity-code', { code }));
  }

  async attributeReferral(code: string): Promise<Attributed> {
    // readAnswer checks the shape only. A body with success false that gets this far is returned,
    // not thrown, so callers have to look at success and message.
    return readAnswer(Attributed, await this.post('/affiliate/attribute', { code }));
  }

  async checkAttribution(): Promise<ReferralAttribution> {
    // An answer that does not fit the schema fails with INVALID_RESPONSE.
    return readAnswer(ReferralAttribution, await this.get('/affiliate/check'));
  }

  /** Names the friend afterwards. */
  async addRetroactiveReferral(referrerCode: string): Promise<Attributed> {
    return readAnswer(Attributed, await this.post('/affiliate/add-retroactive', { referrerCode }));
  }
}
