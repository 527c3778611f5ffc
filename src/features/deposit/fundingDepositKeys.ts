type UserId = string | number | undefined;

const family = 'funding-deposit' as const;
const owner = (userId: UserId) => String(userId ?? 'anonymous');

/** The query keys of deposits. */
export const fundingDepositKeys = {
  /** The start of all others. */
  all: [family] as const,
  options: (userId?: UserId) => [family, owner(userId), 'options'] as const,
  /** What went to Cash; with a `destination`, to another balance. */
  activity: (userId?: UserId, destination = 'polymarket') =>
    [family, owner(userId), 'activity', ...(destination === 'polymarket' ? [] : [destination])] as const,
  status: (userId: UserId, intentId: string) => [family, owner(userId), 'status', intentId] as const,
  /** The same, asked for while no screen shows it. */
  awaited: (userId: UserId, intentId: string) => [family, owner(userId), 'awaited', intentId] as const,
};
