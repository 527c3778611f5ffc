import { segment } from '@/core/backendPaths';
import { BaseService } from '../BaseService';

type Page = { page?: number; limit?: number };

/** Whether somebody was brought by a friend, and what that gives them. */
export interface ReferralAttribution {
  success?: boolean;
  isReferred?: boolean;
  referrerUsername?: string | null;
  kickbackRate?: number;
}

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

  getPayouts(filter: Page & { status?: string } = {}): Promise<unknown> {
    return this.get('/affiliate/payouts', { params: filter });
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

  setVanityCode(code: string): Promise<unknown> {
    return this.post('/affiliate/vanity-code', { code });
  }

  attributeReferral(code: string): Promise<{ success?: boolean; [field: string]: unknown }> {
    return this.post('/affiliate/attribute', { code });
  }

  checkAttribution(): Promise<ReferralAttribution> {
    return this.get('/affiliate/check');
  }

  /** Names the friend afterwards; `message` says why when it is refused. */
  addRetroactiveReferral(referrerCode: string): Promise<{ success?: boolean; message?: string }> {
    return this.post('/affiliate/add-retroactive', { referrerCode });
  }
}
