import { MPCWalletConnector } from '@/core/wallet/MPCWalletConnector';

/** Counts the wallet's signatures. `before(n, work)` holds the nth one back, already made, until the work is done. */
export function watchSignatures() {
  const connector = MPCWalletConnector.getInstance();
  const sign = MPCWalletConnector.prototype.signHashWithWalletId.bind(connector);
  const interruptions = new Map<number, () => unknown>();
  let count = 0;
  jest.spyOn(connector, 'signHashWithWalletId').mockImplementation(async (...request) => {
    count += 1;
    const interrupt = interruptions.get(count);
    const signature = await sign(...request);
    await interrupt?.();
    return signature;
  });
  return {
    count: () => count,
    before: (nth: number, work: () => unknown) => void interruptions.set(nth, work),
  };
}
