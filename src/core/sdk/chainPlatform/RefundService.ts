import { BaseService } from '../BaseService';

/** Gives people back the rent that empty Solana token accounts hold. */
export class RefundService extends BaseService {
  /** The refund transaction, prepared for its owner to sign. */
  prepareRefund(userPubkey: string): Promise<unknown> {
    return this.post('/solana/refund/prepare', { userPubkey });
  }
}
