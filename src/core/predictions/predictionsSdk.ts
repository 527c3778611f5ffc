/** Everything that the predictions clients offer to the rest of the app. */
export {
  PREDICTION_CONDITION_SETTLEMENT_MANIFEST,
  PREDICTION_CONDITION_SETTLEMENT_ZERO_PARENT_COLLECTION_ID,
} from './accounts/accountOperations';
export { PREDICTION_ASSISTANT_PROTOCOL_VERSION } from './assistant/assistantProtocol';
export { PredictionAssistantClient } from './assistant/PredictionAssistantClient';
export {
  parseCashOutAuthorization,
  parseCashOutEnvelope,
  parseCashOutStatus,
} from './cashOuts/cashOutReaders';
export { cashOutStages, cashOutStates } from './cashOuts/cashOutRecords';
export { DiscoveryClient, getDiscovery } from './discovery/DiscoveryClient';
export {
  Hip4ContractError,
  isHip4EventDto,
  isHip4HistoryDto,
  isHip4MarketDto,
  isHip4OrderbookDto,
} from './discovery/hip4Contract';
export { getUpOrDown, UpOrDownClient } from './discovery/UpOrDownClient';
export { InsightsClient } from './insights/InsightsClient';
export { TraderInsightsClient } from './insights/TraderInsightsClient';
export { PredictionsWebSocket, PredictionsWebSocket as NuvraWebSocket } from './live/PredictionsWebSocket';
export { NuvraPredictionsClient } from './NuvraPredictionsClient';
export {
  IDENTITY_ACCOUNTS_V2_CANCELLATION_CONTRACT_VERSION,
  IDENTITY_ACCOUNTS_V2_CLAIM_CONTRACT_VERSION,
  IDENTITY_ACCOUNTS_V2_CONTRACT_VERSION,
  IDENTITY_ACCOUNTS_V2_PRODUCT_CONTRACT_VERSION,
  IDENTITY_ACCOUNTS_V2_RELAY_FUNDING_CONTRACT_VERSION,
  IDENTITY_ACCOUNTS_V2_SETUP_SUBMISSION_CONTRACT_VERSION,
} from './transport/contractVersions';
export { PredictionsApiError } from './transport/errors';
