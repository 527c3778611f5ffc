import { segment } from '@/core/backendPaths';
import { isRecord, readRecord, type UnknownRecord } from '@/core/records';
import { BaseService } from '../BaseService';

/** What belongs to the signed-in person at the backend: profile, history, wallet content, bonuses. */
export class UserService extends BaseService {
  getProfile(): Promise<unknown> {
    return this.get('/user');
  }

  updateProfile(changes: UnknownRecord): Promise<unknown> {
    return this.post('/user', changes);
  }

  /** Gives the updated profile. */
  async selfExcludeFromPolymarket(): Promise<unknown> {
    return readRecord(await this.post('/me/self-exclusion'))?.user;
  }

  getTransactions({ limit, offset }: { limit?: number; offset?: number } = {}): Promise<unknown> {
    return this.get('/walletHistory', { params: { limit: limit || undefined, offset: offset || undefined } });
  }

  getPortfolio(): Promise<unknown> {
    return this.get('/wallet-portfolio');
  }

  /** True when the name is free. A taken one can come as a refusal, too. */
  async checkUsername(userName: string): Promise<boolean> {
    try {
      return readRecord(await this.post('/check-username', { userName }))?.success === true;
    } catch (error) {
      if (isRecord(error) && error.status === 409) return false;
      throw error;
    }
  }

  resolveUsername(username: string): Promise<unknown> {
    return this.post('/resolve-username', { username });
  }

  getNFTs(): Promise<unknown> {
    return this.get('/nfts');
  }

  getSurpriseBonuses(): Promise<unknown> {
    return this.get('/surprise-bonuses');
  }

  claimSurpriseBonus(bonusId: string | number, claimTxId?: string): Promise<unknown> {
    return this.post(`/surprise-bonuses/${segment(bonusId)}/claim`, claimTxId ? { claimTxId } : {});
  }
}
