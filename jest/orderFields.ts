/** What may be altered in an order on the venue, also where the answer repeats it. */
const HARMLESS = [
  // They tell two orders apart. No order ends by its time: one that is sent late costs what was reviewed, altered or not.
  /^\w+ \S*(salt|timestamp)( and \S+)*$/,
  // A note for whoever reads the trade. What it says, only the backend knows.
  /^\w+ \S*metadata( and \S+)*$/,
  // The maker pays, and is compared. Without a signature that is good for it, the order is void.
  /^\w+ \S*(signer|signatureType|message\.(name|version|chainId|verifyingContract))( and \S+)*$/,
  // Less for as much, more for as much, or less of both at the same price.
  /^less \S+makerAmount( and \S+)*$/,
  /^more \S+takerAmount( and \S+)*$/,
  /^less \S+Amount( and \S+)*, less \S+Amount( and \S+)*$/,
];

/** Without those alterations that cost nobody anything. */
export const harmfulToOrders = (alterations: readonly string[]): string[] =>
  alterations.filter((name) => !HARMLESS.some((like) => like.test(name)));
