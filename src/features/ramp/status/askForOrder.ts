import type { RampService } from '@/core/sdk/funding/RampService';
import type { RampOrder } from '@/core/sdk/funding/rampRecords';
import type { RampTransaction } from './transactionStatus';

/** Providers do not always know an order by the app's own id. */
export async function askForOrder(
  ramp: RampService,
  { id, externalTransactionId, provider }: Pick<RampTransaction, 'id' | 'externalTransactionId' | 'provider'>,
): Promise<RampOrder> {
  if (externalTransactionId) {
    const known = await ramp.getOrderByPartnerId(externalTransactionId, provider).catch(() => undefined);
    if (known?.id || known?.status) return known;
  }
  return await ramp.getOrderStatus(id, undefined, provider);
}
