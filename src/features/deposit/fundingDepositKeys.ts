/** The query keys of deposits. */
export const fundingDepositKeys = {
  all: ['funding-deposit'] as const,
};
