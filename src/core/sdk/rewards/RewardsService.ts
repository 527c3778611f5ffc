/*
 * Reads and claims rewards, tasks, cashback and the daily check-in over REST, one request per
 * method. Answers come back as unknown, except for the XP rules, which are read by a schema.
 * Nothing is cached and no order of calls is enforced here.
 */
import type * as v from 'valibot';
import { Flag, maybe, plainObject } from '@/core/schemas';
import { BaseService, type RequestOptions } from '../BaseService';
import { readAnswer } from '../readAnswer';
import { XPConfig } from './XPCalculator';

/**
 * Uses the XPConfig schema, so the rules arrive in the shape that the XPCalculator constructor
 * takes.
 */
const XPRules = plainObject({ success: Flag, data: maybe(XPConfig) });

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
    // Separate from completeTask: completing a task here does not claim its reward.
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
    // A null lastCheckIn is sent as null, not left out.
    return this.post('/rewards/syncClientStreak', { streak, lastCheckIn });
  }

  async getXpConfig(): Promise<v.InferOutput<typeof XPRules>> {
    // Rules that do not fit the schema throw an INVALID_RESPONSE error instead of being passed on.
    return readAnswer(XPRules, await this.get('/rewards/xp-config'));
  }

  getXpQuote(query: RequestOptions['params']): Promise<unknown> {
    return this.get('/rewards/xp-quote', { params: query });
  }
}
