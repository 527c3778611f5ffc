/** What may be altered in an order on the venue, also where the answer repeats it. */
const HARMLESS = [
  // The venue and the backend arrange these between them.
  /^\w+ \S*(salt|signer|signatureType|timestamp|metadata|builder|message\.(name|version|chainId|verifyingContract))( and \S+)*$/,
  // Less for as much, more for as much, or less of both at the same price.
  /^less \S+makerAmount( and \S+)*$/,
  /^more \S+takerAmount( and \S+)*$/,
  /^less \S+Amount( and \S+)*, less \S+Amount( and \S+)*$/,
];

/** Without those alterations that cost nobody anything. */
export const harmfulToOrders = (alterations: readonly string[]): string[] =>
  alterations.filter((name) => !HARMLESS.some((like) => like.test(name)));
