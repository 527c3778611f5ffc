/*
 * Asks the backend for markets, trades, order books and wallet steps, and checks the answers
 * against valibot schemas before a caller sees them. Lists go through getList and single objects
 * straight through read; both end in readAnswer with the same error text. Wallet steps come in
 * pairs: one method fetches what is to be signed, and its partner sends the signature back. Rows
 * of activity, closed positions and plain trades are taken as unknown, so their readers have to
 * check them.
 */
import * as v from 'valibot';
import { predictionMarketPaths as paths } from '@/core/backendPaths';
import type { UnknownRecord } from '@/core/records';
import {
  AnyText,
  anyRecord,
  Figure,
  FilledText,
  KnownFigure,
  maybe,
  plainObject,
  validItems,
} from '@/core/schemas';
import { BaseService } from '../BaseService';
import { readAnswer } from '../readAnswer';

type Side = 'BUY' | 'SELL';
type Page = { user: string; limit?: number; offset?: number };

/**
 * v.object keeps just the keys named here, so a further field of a trade has to be added before a
 * caller can see it.
 */
const MarketTrade = v.object({
  side: v.picklist(['BUY', 'SELL']),
  size: KnownFigure,
  price: KnownFigure,
  /** Seconds, or milliseconds from 10^12 on. */
  timestamp: KnownFigure,
  transactionHash: AnyText,
  asset: AnyText,
  outcome: AnyText,
  outcomeIndex: Figure,
  name: AnyText,
  pseudonym: AnyText,
  proxyWallet: AnyText,
  profileImage: AnyText,
});
export type MarketTrade = v.InferOutput<typeof MarketTrade>;

/**
 * Both forms pass and neither is converted: 0.5 stays a number and "0.5" stays text, so whoever
 * calculates with it converts first.
 */
const NumberOrText = v.union([v.number(), v.string()]);

/**
 * Loose, so further keys of the book stay on it, unchecked.
 */
const OutcomeBook = v.looseObject({
  asset_id: v.string(),
  asks: validItems(v.object({ price: NumberOrText, size: NumberOrText })),
});
type OutcomeBook = v.InferOutput<typeof OutcomeBook>;

/**
 * The balance is a whole number, either a safe integer or text made of digits alone: "1500000"
 * passes and "1.5" does not. Decimals that are not a number read as 6 instead of failing the
 * answer; with 6, those 1500000 base units are 1.5.
 */
const ProxyBalance = v.object({
  /** Base units. */
  balance: v.union([v.pipe(v.number(), v.safeInteger()), v.pipe(v.string(), v.digits())]),
  balanceFormatted: v.string(),
  decimals: v.fallback(v.number(), 6),
});
type ProxyBalance = v.InferOutput<typeof ProxyBalance>;

/** The typed data that creates a person's venue wallet. */
const ProxyDeployment = v.object({
  domain: v.object({ name: v.string(), verifyingContract: v.string() }),
  chainId: maybe(v.number()),
  types: v.record(v.string(), v.array(v.object({ name: v.string(), type: v.string() }))),
  message: v.object({ paymentToken: v.string(), payment: v.string(), paymentReceiver: v.string() }),
  proxyAddress: maybe(FilledText),
});
type ProxyDeployment = v.InferOutput<typeof ProxyDeployment>;
const DeployedProxy = plainObject({ proxyAddress: maybe(FilledText) });

/** A transaction of the venue wallet, ready to sign. Whoever signs it makes sure that both parts are there. */
const SafeTransactionToSign = plainObject({
  hashToSign: maybe(FilledText),
  safeTransaction: maybe(v.looseObject({ nonce: maybe(NumberOrText) })),
});
export type SafeTransactionToSign = v.InferOutput<typeof SafeTransactionToSign>;

const SentTransaction = plainObject({ hash: maybe(FilledText) });
type SentTransaction = v.InferOutput<typeof SentTransaction>;

/**
 * One call for the venue wallet to make. The same four fields go out twice: first to get the
 * transaction to sign, then again with the signature and nonce to have it executed.
 */
interface SafeCall {
  to: string;
  data: string;
  value: string;
  proxyAddress: string;
}

/** Prediction markets as their venue reports them, and the steps of the person's wallet there. */
export class PredictionMarketService extends BaseService {
  listMarkets(query: { condition_ids?: string; limit?: number }): Promise<UnknownRecord[]> {
    return this.getList(paths.markets, query, anyRecord());
  }

  getActivity(query: Page): Promise<unknown[]> {
    return this.getList(paths.activity, query, v.unknown());
  }

  getClosedPositions(query: Page & { sortBy?: string; sortDirection?: string }): Promise<unknown[]> {
    return this.getList(paths.closedPositions, query, v.unknown());
  }

  getTrades(query: Page & { takerOnly?: boolean }): Promise<unknown[]> {
    return this.getList(paths.trades, query, v.unknown());
  }

  /**
   * Asks for 50 trades unless told otherwise, whereas getMarketTrades passes a missing limit on as
   * undefined.
   */
  getEventTrades(query: { eventId: string; limit?: number; side?: Side }): Promise<MarketTrade[]> {
    const { eventId, limit = 50, side } = query;
    return this.getList(paths.eventTrades(eventId), { limit, side }, MarketTrade);
  }

  getMarketTrades(query: { conditionId: string; limit?: number; side?: Side }): Promise<MarketTrade[]> {
    const { conditionId, limit, side } = query;
    return this.getList(paths.marketTrades(conditionId), { limit, side }, MarketTrade);
  }

  /**
   * The book has to name the token that was asked for. The check sits in the schema's pipe, so a
   * well-formed book of another token counts as unreadable too.
   */
  async getOrderBook(tokenId: string): Promise<OutcomeBook> {
    const ofToken = v.check((book: OutcomeBook) => book.asset_id === tokenId);
    return read(v.pipe(OutcomeBook, ofToken), await this.get(paths.orderBook(tokenId)));
  }

  async getProxyBalance(): Promise<ProxyBalance> {
    return read(ProxyBalance, await this.get(paths.proxyBalance));
  }

  /**
   * The first half of creating the wallet. submitProxyDeployment then takes an address and chain
   * id again, together with the signature.
   */
  async getProxyDeploymentTypedData(request: { address: string; chainId: number }): Promise<ProxyDeployment> {
    return read(ProxyDeployment, await this.post(paths.proxyDeploymentData, request));
  }

  async submitProxyDeployment(request: {
    address: string;
    signature: string;
    chainId: number;
  }): Promise<v.InferOutput<typeof DeployedProxy>> {
    return read(DeployedProxy, await this.post(paths.proxyDeployment, request));
  }

  /** Everything that trading on the venue needs approved, as one transaction. */
  async getBatchedApprovalTypedData(): Promise<SafeTransactionToSign> {
    return read(SafeTransactionToSign, await this.post(paths.approvalData));
  }

  /**
   * The nonce goes out as text, though getBatchedApprovalTypedData may have given it as a number;
   * the caller converts it in between.
   */
  async executeBatchedApproval(signature: string, nonce: string): Promise<SentTransaction> {
    return read(SentTransaction, await this.post(paths.approval, { signature, nonce }));
  }

  async getSafeTransactionTypedData(request: SafeCall): Promise<SafeTransactionToSign> {
    return read(SafeTransactionToSign, await this.post(paths.safeTransactionData, request));
  }

  async executeSafeTransaction(
    request: SafeCall & { signature: string; nonce: string },
  ): Promise<SentTransaction> {
    return read(SentTransaction, await this.post(paths.safeTransaction, request));
  }

  /** No answer at all is an empty list; an answer that is something else is not. */
  private async getList<Row>(
    path: string,
    params: Record<string, string | number | boolean | undefined>,
    row: v.GenericSchema<unknown, Row>,
  ): Promise<Row[]> {
    // Only null and undefined turn into []; values such as 0, "" or {} reach the list schema as
    // they are.
    return read(validItems(row), (await this.get(path, { params })) ?? []);
  }
}

/**
 * A const below the class that uses it works because the methods run after the module has loaded.
 * A static initialiser in the class would reach it too early.
 */
const read = <Answer>(schema: v.GenericSchema<unknown, Answer>, body: unknown): Answer =>
  readAnswer(schema, body, 'Prediction market data could not be read. Please try again.');
