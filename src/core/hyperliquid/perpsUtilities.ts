/**
 * The helpers for the exchange under one roof. It brings the exchange's library and viem with it, so code that
 * belongs to the start imports from the files below instead.
 */
export * from './agent/keys/agentEncryption';
export * from './agent/keys/agentSecrets';
export * from './agent/keys/agentWallet';
export * from './agentSlot';
export * from './approvals/builderConfig';
export * from './clients';
export * from './network';
export * from './orders/hip4Activity';
export { getHip4AssetIdentityFromOrder, isHip4AssetForOutcome } from './orders/orderRecords';
export * from './outcomes/codec';
export * from './outcomes/descriptions';
export * from './outcomes/display';
export { parseHip4ExpiryToDate, parseHip4ExpiryToISO } from './outcomes/expiry';
export * from './outcomes/slugs';
export * from './perps/perpMarkets';
export * from './perps/values';
export { hyperliquidKeys } from './queryKeys';
export { normalizeTwapStates } from './userState/twapStates';
