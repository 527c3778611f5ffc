/*
 * Turns calls about copy trading into requests below one path prefix and hands each answer back as
 * unknown, so the caller has to check its shape before using it. The class keeps no state of its
 * own. Ids that become part of a path go through segment first, while ids in a body or a query go
 * out as they are.
 */
import { segment } from '@/core/backendPaths';
import { BaseService, type RequestOptions } from '../BaseService';

const COPY_TRADING = '/v1/copy-trading';

/** Following other traders with the person's own money, within limits that they set. */
export class CopyTradingService extends BaseService {
  getConfigs(): Promise<unknown> {
    return this.get(`${COPY_TRADING}/configs`);
  }

  enable(request: object): Promise<unknown> {
    return this.post(`${COPY_TRADING}/enable`, request);
  }

  disable(configId: string): Promise<unknown> {
    return this.post(`${COPY_TRADING}/disable`, { configId });
  }

  /**
   * The config id travels in the path and the reason in the body, which is still an object when no
   * reason is given.
   */
  pause(configId: string, reason?: string): Promise<unknown> {
    return this.post(`${COPY_TRADING}/pause/${segment(configId)}`, { reason });
  }

  resume(configId: string): Promise<unknown> {
    return this.post(`${COPY_TRADING}/resume/${segment(configId)}`);
  }

  updateConfig(configId: string, changes: object): Promise<unknown> {
    return this.put(`${COPY_TRADING}/config/${segment(configId)}`, changes);
  }

  setup(): Promise<unknown> {
    return this.post(`${COPY_TRADING}/setup`);
  }

  getSetupStatus(): Promise<unknown> {
    return this.get(`${COPY_TRADING}/setup/status`);
  }

  getBalance(): Promise<unknown> {
    return this.get(`${COPY_TRADING}/balance`);
  }

  /**
   * The amount goes out in the form that the caller gave, so a decimal text keeps its exact
   * digits.
   */
  withdraw(amount: string | number, destinationAddress: string): Promise<unknown> {
    return this.post(`${COPY_TRADING}/withdraw`, { amount, destinationAddress });
  }

  sell(request: object): Promise<unknown> {
    return this.post(`${COPY_TRADING}/sell`, request);
  }

  redeem(request: object): Promise<unknown> {
    return this.post(`${COPY_TRADING}/redeem`, request);
  }

  /** What the person signs to let the backend trade for them. */
  prepareAuthorization(configId: string): Promise<unknown> {
    return this.post(`${COPY_TRADING}/authorize/prepare`, { configId });
  }

  submitAuthorization(request: object): Promise<unknown> {
    return this.post(`${COPY_TRADING}/authorize/submit`, request);
  }

  getTrades(query: RequestOptions['params'] = {}): Promise<unknown> {
    return this.get(`${COPY_TRADING}/trades`, { params: query });
  }

  /**
   * Without a config id the params still hold the key, with undefined as its value.
   */
  getPositions(configId?: string): Promise<unknown> {
    return this.get(`${COPY_TRADING}/positions`, { params: { configId } });
  }

  getStats(): Promise<unknown> {
    return this.get(`${COPY_TRADING}/stats`);
  }
}
