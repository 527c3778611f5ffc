/** Versions of the account contracts, agreed with the backend; sent as "X-Nuvra-Contract-Version". */
export const IDENTITY_ACCOUNTS_V2_CONTRACT_VERSION = 'identity-accounts-v2';
/**
 * From here on, each text ends in a version that counts apart from the accounts contract's "v2",
 * so raising one leaves the others alone. The backend compares contracts by name, so spelling
 * matters.
 */
export const IDENTITY_ACCOUNTS_V2_CANCELLATION_CONTRACT_VERSION = 'identity-accounts-v2-cancellation-v1';
export const IDENTITY_ACCOUNTS_V2_CLAIM_CONTRACT_VERSION = 'identity-accounts-v2-claim-v1';
export const IDENTITY_ACCOUNTS_V2_PRODUCT_CONTRACT_VERSION = 'identity-accounts-v2-product-v1';
export const IDENTITY_ACCOUNTS_V2_RELAY_FUNDING_CONTRACT_VERSION = 'identity-accounts-v2-relay-funding-v1';
export const IDENTITY_ACCOUNTS_V2_SETUP_SUBMISSION_CONTRACT_VERSION =
  'identity-accounts-v2-setup-submission-v1';
