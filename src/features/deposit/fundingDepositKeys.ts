type UserId = string | number | undefined;

const family = 'funding-deposit' as const;
const owner = (userId: UserId) => String(userId ?? 'anonymous');

/** The query keys of deposits. */
export const fundingDepositKeys = {
  /** The start of all others. */
  all: [family] as const,
  options: (userId?: UserId) => [family, owner(userId), 'options'] as const,
  activity: (userId?: UserId) => [family, owner(userId), 'activity'] as const,
  status: (userId: UserId, intentId: string) => [family, owner(userId), 'status', intentId] as const,
};
