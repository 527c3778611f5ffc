import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { isRecord, readText } from '@/core/records';
import { anyRecord } from '@/core/schemas';
import { SERVER_URL } from '@/core/sdk/environment';
import { noteSender, sendToBackend, sessionTokens } from '@/core/sdk/sendToBackend';
import { translate } from '@/core/translate';
import { withTimeLimit } from '@/platform/timeLimit';
import {
  AccountList,
  ApprovalPreparation,
  ApprovalStatus,
  Challenge,
  Discovery,
  OrderList,
  OrderPreparation,
  OrderSubmission,
  Transfer,
  TransferPreparation,
} from './linkedAccountRecords';

/** The backend has answered with an error, or with something unreadable. A failure of the network is not one. */
export class LinkedPredictionAccountApiError extends Error {
  override name = 'LinkedPredictionAccountApiError';
  readonly code: string;
  readonly status: number;
  readonly details?: unknown;

  constructor(code: string, message: string, status: number, details?: unknown) {
    super(message);
    this.code = code;
    this.status = status;
    this.details = details;
  }
}

interface LinkedOrderRequest {
  marketId: string;
  /** 0 buys, 1 sells. */
  side: number;
  outcomeIndex?: number;
  outcomeTokenId?: string;
  size: number;
  price: number;
  usdcAmount?: number;
  strategy: string;
  orderType?: string;
  includePreview?: boolean;
  previewQuoteId?: string;
}

export interface TransferRequest {
  destinationAccountId: string;
  /** Base units of the 6-decimal cash token. */
  amountRaw: string;
}

export interface SignedPreparation {
  preparationId: string;
  signature: string;
}

export type LinkedPredictionAccountsApi = ReturnType<typeof createLinkedPredictionAccountsApi>;

const unavailable = () => translate('accounts.unavailable', 'Linked wallets are temporarily unavailable.');
/** Longer than anybody waits for an order. */
const TIME_LIMIT_MS = 40_000;
const LINKED = 'v2/linked-accounts';
const MANAGED_TRANSFERS = 'v1/predictions/account-transfers';
/** An answer that is not read any further, but for a refusal that comes as a success. */
const Unread = v.unknown();
const ComboCancellation = v.looseObject({ success: v.boolean() });

const accountPath = (accountId: string, rest = '') => `${LINKED}/${segment(accountId)}${rest}`;
const comboPath = (accountId: string, executionId: string, rest = '') =>
  accountPath(accountId, `/combos/rfqs/${segment(executionId)}${rest}`);

/**
 * The client of linked accounts, and of transfers out of the managed one. It is cheap to make.
 * `getToken` yields nothing when nobody is signed in.
 */
export function createLinkedPredictionAccountsApi(getToken: () => Promise<string | null | undefined>) {
  type Reader<Answer> = v.GenericSchema<unknown, Answer>;

  async function send<Answer>(
    method: string,
    path: string,
    reader: Reader<Answer>,
    body?: object,
    key?: string,
  ): Promise<Answer> {
    // What has to wait too long for a renewed session does not leave any more.
    return withTimeLimit(TIME_LIMIT_MS, async (signal) => {
      const sender = await noteSender({ ...sessionTokens, getAccessToken: getToken });
      if (!sender.token) {
        throw new LinkedPredictionAccountApiError(
          'UNAUTHORIZED',
          translate('accounts.signInAgain', 'Sign in again to manage linked wallets.'),
          401,
        );
      }
      const request = {
        method,
        headers: { 'Content-Type': 'application/json', ...(key && { 'X-Idempotency-Key': key }) },
        body: body && JSON.stringify(body),
        signal,
        sender,
      };
      try {
        return await sendToBackend(`${SERVER_URL}/${path}`, request, (response) =>
          readAnswer(response, reader),
        );
      } catch (error) {
        // Not a 4xx: what was asked for may have been done.
        throw signal.aborted ? new LinkedPredictionAccountApiError('TIMEOUT', unavailable(), 504) : error;
      }
    });
  }

  const get = <Answer>(path: string, reader: Reader<Answer>) => send('GET', path, reader);
  const post = <Answer>(path: string, reader: Reader<Answer>, body: object = {}, key?: string) =>
    send('POST', path, reader, body, key);

  return {
    list: async () => (await get(LINKED, AccountList)).accounts,
    discover: (sourceAddress: string) => post(`${LINKED}/discover`, Discovery, { sourceAddress }),
    async linkAllDetected(sourceAddress: string, ownershipSignature: string) {
      const body = { sourceAddress, strategy: 'all_detected', ownershipSignature };
      return (await post(LINKED, AccountList, body)).accounts;
    },
    async unlink(accountId: string): Promise<void> {
      await send('DELETE', accountPath(accountId), Unread);
    },

    createAuthenticationChallenge: (accountId: string) =>
      post(accountPath(accountId, '/provider-authentication/challenge'), Challenge),
    async completeAuthentication(accountId: string, challengeId: string, signature: string): Promise<void> {
      await post(accountPath(accountId, '/provider-authentication'), Unread, { challengeId, signature });
    },
    getApprovalStatus: (accountId: string) => get(accountPath(accountId, '/approvals'), ApprovalStatus),
    prepareApprovals: (accountId: string) =>
      post(accountPath(accountId, '/approval-preparations'), ApprovalPreparation),
    submitApprovals: (accountId: string, preparationId: string, signature: string, key: string) =>
      post(accountPath(accountId, '/approvals'), ApprovalStatus, { preparationId, signature }, key),

    prepareOrder: (accountId: string, order: LinkedOrderRequest) =>
      post(accountPath(accountId, '/order-preparations'), OrderPreparation, toOrderBody(order)),
    submitOrder: (accountId: string, preparationId: string, signature: string, key: string) =>
      post(accountPath(accountId, '/orders'), OrderSubmission, { preparationId, signature }, key),
    listOrders: (accountId: string) => get(accountPath(accountId, '/orders'), OrderList),
    /** Success is not yet a cancellation: `needCancelled` reads the answer. */
    cancelOrders: (accountId: string, orderIds: readonly string[], key: string) =>
      post(accountPath(accountId, '/orders/cancel'), Unread, { orderIds }, key),
    async reconcileOrder(accountId: string, orderId: string) {
      const order = await get(accountPath(accountId, `/orders/${segment(orderId)}`), v.nullable(anyRecord()));
      // Some servers say so without an error.
      if (!order) throw new LinkedPredictionAccountApiError('ORDER_NOT_FOUND', unavailable(), 404);
      return order;
    },

    createComboRfq: (accountId: string, request: object, key: string) =>
      post(accountPath(accountId, '/combos/rfqs'), anyRecord(), request, key),
    submitComboSignature: (
      accountId: string,
      executionId: string,
      body: { signature: string },
      key: string,
    ) => post(comboPath(accountId, executionId, '/signature'), anyRecord(), body, key),
    getComboExecution: (accountId: string, executionId: string) =>
      get(comboPath(accountId, executionId), anyRecord()),
    cancelComboExecution: (accountId: string, executionId: string, key: string) =>
      post(comboPath(accountId, executionId, '/cancel'), ComboCancellation, {}, key),

    prepareTransfer: (accountId: string, body: TransferRequest) =>
      post(accountPath(accountId, '/transfers/preparations'), TransferPreparation, body),
    submitTransfer: (accountId: string, body: SignedPreparation, key: string) =>
      post(accountPath(accountId, '/transfers'), Transfer, body, key),
    reconcileTransfer: (accountId: string, transferId: string) =>
      get(accountPath(accountId, `/transfers/${segment(transferId)}`), Transfer),
    prepareManagedTransfer: (body: TransferRequest) =>
      post(`${MANAGED_TRANSFERS}/preparations`, TransferPreparation, body),
    submitManagedTransfer: (body: SignedPreparation, key: string) =>
      post(MANAGED_TRANSFERS, Transfer, body, key),
    reconcileManagedTransfer: (transferId: string) =>
      get(`${MANAGED_TRANSFERS}/${segment(transferId)}`, Transfer),
  };
}

/** Only these fields travel; a trade's request holds more. */
const toOrderBody = (order: LinkedOrderRequest) => ({
  marketId: order.marketId,
  side: order.side,
  outcomeIndex: order.outcomeIndex,
  outcomeTokenId: order.outcomeTokenId,
  size: order.size,
  price: order.price,
  usdcAmount: order.usdcAmount,
  strategy: order.strategy,
  orderType: order.orderType,
  includePreview: order.includePreview,
  expectedPreviewQuoteId: order.previewQuoteId,
});

async function readAnswer<Answer>(response: Response, reader: v.GenericSchema<unknown, Answer>) {
  const body: unknown = response.status === 204 ? null : await response.json().catch(() => undefined);
  const isRefused = reader === Unread && isRecord(body) && body.success === false;
  if (!response.ok || isRefused) {
    const record = isRecord(body) ? body : {};
    const { code, message, details = record.details } = isRecord(record.error) ? record.error : {};
    throw new LinkedPredictionAccountApiError(
      readText(code) ?? 'LINKED_ACCOUNT_REQUEST_FAILED',
      readText(message) ?? unavailable(),
      response.ok ? 400 : response.status,
      details,
    );
  }
  const read = v.safeParse(reader, body);
  // Not a 4xx: what was asked for may well have been done.
  if (!read.success) throw new LinkedPredictionAccountApiError('INVALID_RESPONSE', unavailable(), 502);
  return read.output;
}
