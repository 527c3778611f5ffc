/*
 * Turns each call into one request under `/prediction-accounts/{id}`, in three families: relay
 * funding, readiness and condition settlement. Each family spreads its own contract version into
 * the options of its requests. A funding or a settlement is first prepared by a POST; the id of
 * that operation then goes into the paths of the calls that submit it and read how it stands.
 * Nothing is remembered between calls, so the caller carries ids, revisions and idempotency keys
 * from step to step.
 */
import { segment } from '@/core/backendPaths';
import {
  IDENTITY_ACCOUNTS_V2_CLAIM_CONTRACT_VERSION,
  IDENTITY_ACCOUNTS_V2_RELAY_FUNDING_CONTRACT_VERSION,
  IDENTITY_ACCOUNTS_V2_SETUP_SUBMISSION_CONTRACT_VERSION,
} from '../transport/contractVersions';
import type { PredictionsTransport } from '../transport/PredictionsTransport';

/** Contracts on Polygon that condition settlements go through. */
export const PREDICTION_CONDITION_SETTLEMENT_MANIFEST = {
  chainId: 137,
  /** Bridged USDC. */
  underlyingCollateralAddress: '0x2791bca1f2de4661ed88a30c99a7a9449aa84174',
  pUsdAddress: '0xc011a7e12a19f7b1f670d46f03b03f3342e82dfb',
  conditionalTokensAddress: '0x4d97dcd97ec945f40cf65f87097ace5ea0476045',
  collateralAdapterAddress: '0xada100db00ca00073811820692005400218fce1f',
  negRiskCollateralAdapterAddress: '0xada2005600dec949baf300f4c6120000bdb6eaab',
  legacyNegRiskAdapterAddress: '0xd91e80cf2e7be2e162c6513ced06f1dd0da35296',
} as const;

/** The empty parent collection of the conditional tokens contract. */
export const PREDICTION_CONDITION_SETTLEMENT_ZERO_PARENT_COLLECTION_ID = `0x${'0'.repeat(64)}`;

interface PredictionAccount {
  predictionAccountId: string;
}

/**
 * The revision of the account that the caller last saw. Reads send it in the query; readiness and
 * settlement writes send it in the body.
 */
interface AccountRevision extends PredictionAccount {
  predictionAccountRevision: number;
}

interface Cancellable {
  signal?: AbortSignal;
}

/** Everything but the ids and the signal goes into the body unchanged. */
type FundingWrite = PredictionAccount & Cancellable & { [member: string]: unknown };
/**
 * Needed by every funding write after the first, whose path names the operation already prepared.
 */
type FundingOperationWrite = FundingWrite & { fundingOperationId: string };

/**
 * Ids are escaped as one path segment, so a slash or question mark in them cannot change the
 * route: `managed/?1` becomes `managed%2F%3F1`.
 */
const accountPath = ({ predictionAccountId }: PredictionAccount) =>
  `/prediction-accounts/${segment(predictionAccountId)}`;

/**
 * Drops the two ids, which the path already carries, and the signal, which is no data. From `{
 * predictionAccountId: 'managed/?1', predictionAccountRevision: 7, amount: '5' }` remains `{
 * predictionAccountRevision: 7, amount: '5' }`. A new member of a record that must not be sent has
 * to be named here too.
 */
function bodyOf({ predictionAccountId, fundingOperationId, signal, ...body }: FundingWrite): object {
  return body;
}

/**
 * Operations on a prediction account over version 2: funding it from a wallet account, making it ready, and
 * settling its conditions. Answers are handed on unread.
 */
export const accountOperations = (api: PredictionsTransport) => {
  // Spread first into the options of each request, so a family changes its version in one place.
  const relayFunding = { contractVersion: IDENTITY_ACCOUNTS_V2_RELAY_FUNDING_CONTRACT_VERSION };
  const readiness = { contractVersion: IDENTITY_ACCOUNTS_V2_SETUP_SUBMISSION_CONTRACT_VERSION };
  const settlement = { contractVersion: IDENTITY_ACCOUNTS_V2_CLAIM_CONTRACT_VERSION };
  const fundingOperation = (record: PredictionAccount & { fundingOperationId: string }) =>
    `${accountPath(record)}/funding-operations/${segment(record.fundingOperationId)}`;
  // One path for both directions: the POST hands in the signed transactions and the GET reads that
  // submission back.
  const readinessSubmission = (record: PredictionAccount & { operationId: string }) =>
    `${accountPath(record)}/readiness-operations/${segment(record.operationId)}/submission`;
  const conditionSettlement = (record: PredictionAccount & { settlementOperationId: string }) =>
    `${accountPath(record)}/condition-settlements/${segment(record.settlementOperationId)}`;

  return {
    getPredictionRelayFundingReadiness(
      record: AccountRevision & { walletAccountId: string; walletAccountRevision: number } & Cancellable,
    ): Promise<unknown> {
      // Both revisions go along, that of the prediction account and that of the wallet account
      // which is to fund it.
      const { predictionAccountRevision, walletAccountId, walletAccountRevision, signal } = record;
      return api.requestV2('GET', `${accountPath(record)}/funding-readiness`, {
        ...relayFunding,
        query: { predictionAccountRevision, walletAccountId, walletAccountRevision },
        expectedStatus: 200,
        signal,
      });
    },

    // The caller chooses the idempotency key, as in all writes here. A retry of the same intent
    // should bring the same key, a new intent a new one.
    preparePredictionRelayFunding(record: FundingWrite, idempotencyKey: string): Promise<unknown> {
      return api.requestV2('POST', `${accountPath(record)}/funding-operations`, {
        ...relayFunding,
        body: bodyOf(record),
        idempotencyKey,
        expectedStatus: 201,
        signal: record.signal,
      });
    },

    getPredictionRelayFundingOperation(
      record: AccountRevision & { fundingOperationId: string; walletAccountRevision: number } & Cancellable,
    ): Promise<unknown> {
      // The operation id is in the path, so the query holds just the revisions. Unlike the
      // readiness read, this one sends no wallet account id.
      const { predictionAccountRevision, walletAccountRevision, signal } = record;
      return api.requestV2('GET', fundingOperation(record), {
        ...relayFunding,
        query: { predictionAccountRevision, walletAccountRevision },
        expectedStatus: 200,
        signal,
      });
    },

    // Comes between preparing and submitting. It makes something new under the operation, hence
    // 201, and needs a key other than the one used to prepare.
    createPredictionRelayFundingSigningCapability(
      record: FundingOperationWrite,
      idempotencyKey: string,
    ): Promise<unknown> {
      return api.requestV2('POST', `${fundingOperation(record)}/signing-capabilities`, {
        ...relayFunding,
        body: bodyOf(record),
        idempotencyKey,
        expectedStatus: 201,
        signal: record.signal,
      });
    },

    // Expects 202, which means accepted and not finished. The outcome has to be read afterwards
    // with `getPredictionRelayFundingOperation`.
    submitPredictionRelayFunding(record: FundingOperationWrite, idempotencyKey: string): Promise<unknown> {
      return api.requestV2('POST', `${fundingOperation(record)}/submission`, {
        ...relayFunding,
        body: bodyOf(record),
        idempotencyKey,
        expectedStatus: 202,
        signal: record.signal,
      });
    },

    submitAccountReadinessOperation(
      record: AccountRevision & { operationId: string; signedTransactions: unknown },
      idempotencyKey: string,
    ): Promise<unknown> {
      // The body is built from named members, not with `bodyOf`, so further members of the record,
      // such as `operationId`, stay out of it.
      const { predictionAccountRevision, signedTransactions } = record;
      return api.requestV2('POST', readinessSubmission(record), {
        ...readiness,
        body: { predictionAccountRevision, signedTransactions },
        idempotencyKey,
      });
    },

    getAccountReadinessOperationSubmission(
      record: AccountRevision & { operationId: string },
    ): Promise<unknown> {
      const { predictionAccountRevision } = record;
      return api.requestV2('GET', readinessSubmission(record), {
        ...readiness,
        query: { predictionAccountRevision },
      });
    },

    preparePredictionConditionSettlement(
      record: AccountRevision & { conditionId: string; outcomeTokenId: string },
      idempotencyKey: string,
    ): Promise<unknown> {
      // The condition and the outcome token travel in the body, since there is no settlement id
      // yet. The answer brings the one that the next two calls need as `settlementOperationId`.
      const { predictionAccountRevision, conditionId, outcomeTokenId } = record;
      return api.requestV2('POST', `${accountPath(record)}/condition-settlements`, {
        ...settlement,
        body: { predictionAccountRevision, conditionId, outcomeTokenId },
        idempotencyKey,
        expectedStatus: 201,
      });
    },

    getPredictionConditionSettlement(
      record: AccountRevision & { settlementOperationId: string },
    ): Promise<unknown> {
      const { predictionAccountRevision } = record;
      return api.requestV2('GET', conditionSettlement(record), {
        ...settlement,
        query: { predictionAccountRevision },
        expectedStatus: 200,
      });
    },

    submitPredictionConditionSettlement(
      record: AccountRevision & { settlementOperationId: string; signedTransactions: unknown },
      idempotencyKey: string,
    ): Promise<unknown> {
      // `signedTransactions` is passed on as it came, without a look at its form; an empty list is
      // sent too.
      const { predictionAccountRevision, signedTransactions } = record;
      return api.requestV2('POST', `${conditionSettlement(record)}/submission`, {
        ...settlement,
        body: { predictionAccountRevision, signedTransactions },
        idempotencyKey,
        expectedStatus: 202,
      });
    },
  };
};
