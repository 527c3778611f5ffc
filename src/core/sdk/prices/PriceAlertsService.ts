/*
 * Creates, lists, changes and deletes price alerts over REST. The three shortcut creators build an
 * alert of one alertType and pass it to createPriceAlert, and switching an alert on or off is an
 * update with a single field. Nothing is kept here: answers are returned as unknown, so callers
 * check their shape themselves.
 */
import { segment } from '@/core/backendPaths';
import { isRecord } from '@/core/records';
import { BaseService, type RequestOptions } from '../BaseService';

interface PriceAlert {
  tokenAddress: string;
  chain: string;
  alertType: 'above' | 'below' | 'percentage_change';
  /** The price to cross, for "above" and "below". */
  targetPrice?: number;
  /** The change that triggers, for "percentage_change". */
  percentageChange?: number;
  timeframe?: string;
  message?: string;
  isActive?: boolean;
}

/** Alerts on token prices. */
export class PriceAlertsService extends BaseService {
  createPriceAlert(alert: PriceAlert): Promise<unknown> {
    return this.post('/price-alerts', alert);
  }

  getPriceAlerts(query: RequestOptions['params'] = {}): Promise<unknown> {
    return this.get('/price-alerts', { params: query });
  }

  updatePriceAlert(alertId: string, changes: Partial<PriceAlert>): Promise<unknown> {
    // The id goes through segment because it becomes part of the path.
    return this.put(`/price-alerts/${segment(alertId)}`, changes);
  }

  deletePriceAlert(alertId: string): Promise<unknown> {
    return this.delete(`/price-alerts/${segment(alertId)}`, {});
  }

  getPriceAlertStats(): Promise<unknown> {
    return this.get('/price-alerts/stats');
  }

  togglePriceAlert(alertId: string, isActive: boolean): Promise<unknown> {
    // Sends isActive alone, so the request names none of the alert's other fields.
    return this.updatePriceAlert(alertId, { isActive });
  }

  /** The armed alerts on one token. */
  async getTokenPriceAlerts(tokenAddress: string, chain?: string): Promise<unknown> {
    // One request with a limit of 100 and no further page. Without a chain the query is just
    // tokenAddress, isActive and limit. A body that is no record gives undefined instead of an
    // error.
    const body = await this.getPriceAlerts({ tokenAddress, isActive: 'true', limit: 100, chain });
    return isRecord(body) ? body.alerts : undefined;
  }

  createPriceAlertAbove(
    tokenAddress: string,
    chain: string,
    targetPrice: number,
    message?: string,
  ): Promise<unknown> {
    return this.createPriceAlert({ tokenAddress, chain, alertType: 'above', targetPrice, message });
  }

  createPriceAlertBelow(
    tokenAddress: string,
    chain: string,
    targetPrice: number,
    message?: string,
  ): Promise<unknown> {
    return this.createPriceAlert({ tokenAddress, chain, alertType: 'below', targetPrice, message });
  }

  /**
   * To pass a message, the timeframe before it must be given too; undefined there still means 24h.
   */
  createPercentageChangeAlert(
    tokenAddress: string,
    chain: string,
    percentageChange: number,
    timeframe = '24h',
    message?: string,
  ): Promise<unknown> {
    return this.createPriceAlert({
      tokenAddress,
      chain,
      alertType: 'percentage_change',
      percentageChange,
      timeframe,
      message,
    });
  }
}
