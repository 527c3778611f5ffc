import { predictionMarketPaths as paths } from '@/core/backendPaths';
import { isRecord, type UnknownRecord } from '@/core/records';
import { BaseService } from '../BaseService';
import { NuvraError } from '../NuvraError';

type Side = 'BUY' | 'SELL';
type Page = { user: string; limit?: number; offset?: number };

export interface MarketTrade {
  side: Side;
  size: number;
  price: number;
  /** Seconds, or milliseconds from 10^12 on. */
  timestamp: number;
  transactionHash: string;
  asset: string;
  outcome: string;
  outcomeIndex: number;
  name: string;
  pseudonym: string;
  proxyWallet: string;
  profileImage: string;
}

interface OutcomeBook extends UnknownRecord {
  asset_id: string;
  asks: { price: number | string; size: number | string }[];
}

interface ProxyBalance {
  /** Base units. */
  balance: string | number;
  balanceFormatted: string;
  decimals: number;
}

/** The typed data that creates a person's venue wallet. */
interface ProxyDeployment {
  domain: { name: string; verifyingContract: string; [field: string]: unknown };
  chainId?: number;
  types: Record<string, { name: string; type: string }[]>;
  message: { paymentToken: string; payment: string; paymentReceiver: string };
  proxyAddress?: string;
}

/** A transaction of the venue wallet, ready to sign. Whoever signs it makes sure that both parts are there. */
export interface SafeTransactionToSign {
  hashToSign?: string;
  safeTransaction?: { nonce?: string | number; [field: string]: unknown };
}

interface SafeCall {
  to: string;
  data: string;
  value: string;
  proxyAddress: string;
}

/** Prediction markets as their venue reports them, and the steps of the person's wallet there. */
export class PredictionMarketService extends BaseService {
  listMarkets(query: { condition_ids?: string; limit?: number }): Promise<UnknownRecord[]> {
    return this.getList(paths.markets, query);
  }

  getActivity(query: Page): Promise<UnknownRecord[]> {
    return this.getList(paths.activity, query);
  }

  getClosedPositions(query: Page & { sortBy?: string; sortDirection?: string }): Promise<UnknownRecord[]> {
    return this.getList(paths.closedPositions, query);
  }

  getTrades(query: Page & { takerOnly?: boolean }): Promise<UnknownRecord[]> {
    return this.getList(paths.trades, query);
  }

  getEventTrades(query: { eventId: string; limit?: number; side?: Side }): Promise<MarketTrade[]> {
    const { eventId, limit = 50, side } = query;
    return this.getList(paths.eventTrades(eventId), { limit, side });
  }

  getMarketTrades(query: { conditionId: string; limit?: number; side?: Side }): Promise<MarketTrade[]> {
    const { conditionId, limit, side } = query;
    return this.getList(paths.marketTrades(conditionId), { limit, side });
  }

  async getOrderBook(tokenId: string): Promise<OutcomeBook> {
    const book = await this.get(paths.orderBook(tokenId));
    if (!isRecord(book) || book.asset_id !== tokenId || !Array.isArray(book.asks)) throw unreadable(book);
    return { ...book, asset_id: tokenId, asks: book.asks };
  }

  async getProxyBalance(): Promise<ProxyBalance> {
    const answer = await this.get(paths.proxyBalance);
    if (!isRecord(answer)) throw unreadable(answer);
    const { balance, balanceFormatted, decimals } = answer;
    const isWhole = Number.isSafeInteger(balance) || (typeof balance === 'string' && /^\d+$/.test(balance));
    if (!isWhole || typeof balanceFormatted !== 'string') throw unreadable(answer);
    return {
      balance: balance as string | number,
      balanceFormatted,
      decimals: typeof decimals === 'number' ? decimals : 6,
    };
  }

  getProxyDeploymentTypedData(request: { address: string; chainId: number }): Promise<ProxyDeployment> {
    return this.post(paths.proxyDeploymentData, request);
  }

  submitProxyDeployment(request: {
    address: string;
    signature: string;
    chainId: number;
  }): Promise<{ proxyAddress?: string }> {
    return this.post(paths.proxyDeployment, request);
  }

  /** Everything that trading on the venue needs approved, as one transaction. */
  getBatchedApprovalTypedData(): Promise<SafeTransactionToSign> {
    return this.post(paths.approvalData);
  }

  executeBatchedApproval(signature: string, nonce: string): Promise<{ hash?: string }> {
    return this.post(paths.approval, { signature, nonce });
  }

  getSafeTransactionTypedData(request: SafeCall): Promise<SafeTransactionToSign> {
    return this.post(paths.safeTransactionData, request);
  }

  executeSafeTransaction(
    request: SafeCall & { signature: string; nonce: string },
  ): Promise<{ hash?: string }> {
    return this.post(paths.safeTransaction, request);
  }

  /** No answer at all is an empty list; an answer that is something else is not. */
  private async getList<Row>(
    path: string,
    params: Record<string, string | number | boolean | undefined>,
  ): Promise<Row[]> {
    const rows = (await this.get(path, { params })) ?? [];
    if (!Array.isArray(rows)) throw unreadable(rows);
    return rows;
  }
}

function unreadable(body: unknown): NuvraError {
  const message = 'Prediction market data could not be read. Please try again.';
  return new NuvraError(message, 'INVALID_RESPONSE', 502, undefined, body);
}
