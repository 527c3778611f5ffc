/** "0x123456...abcdef". The page of a trader shortens addresses in its own way. */
export const shortAddress = (address: string): string =>
  address.length <= 18 ? address : `${address.slice(0, 8)}...${address.slice(-6)}`;
