import { BaseService, type RequestOptions } from '../BaseService';
import type { XPConfig } from './XPCalculator';

/** Rewards, tasks, cashback and the daily streak. */
export class RewardsService extends BaseService {
  getUserRewards(): Promise<unknown> {
    return this.get('/rewards/user');
  }

  getAvailableTasks(): Promise<unknown> {
    return this.get('/rewards/availableTasks');
  }

  getCampaigns(): Promise<unknown> {
    return this.get('/rewards/campaigns');
  }

  getTraderCashback(): Promise<unknown> {
    return this.get('/rewards/trader-cashback');
  }

  claimTraderCashback(): Promise<unknown> {
    return this.post('/rewards/trader-cashback/claim');
  }

  completeTask(taskId: string): Promise<unknown> {
    return this.post('/rewards/completeTask', { taskId });
  }

  claimTaskReward(taskId: string): Promise<unknown> {
    return this.post('/rewards/claimTaskReward', { taskId });
  }

  checkInDaily(): Promise<unknown> {
    return this.post('/rewards/checkInDaily', {});
  }

  claimReward(rewardId: string): Promise<unknown> {
    return this.post('/rewards/claim', { rewardId });
  }

  getLeaderboard(limit = 10): Promise<unknown> {
    return this.get('/rewards/leaderboard', { params: { limit } });
  }

  syncClientStreak(streak: number, lastCheckIn: string | null): Promise<unknown> {
    return this.post('/rewards/syncClientStreak', { streak, lastCheckIn });
  }

  getXpConfig(): Promise<{ success?: boolean; data?: XPConfig }> {
    return this.get('/rewards/xp-config');
  }

  getXpQuote(query: RequestOptions['params']): Promise<unknown> {
    return this.get('/rewards/xp-quote', { params: query });
  }
}
