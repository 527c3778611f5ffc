import { segment } from '@/core/backendPaths';
import { readRecord, type UnknownRecord } from '@/core/records';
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

  /** True when the name is free. */
  async checkUsername(userName: string): Promise<boolean> {
    return readRecord(await this.post('/check-username', { userName }))?.success === true;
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
