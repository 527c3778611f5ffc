import type { ChainOperation, ChainOperationState } from '@/core/sdk/chainPlatform/ChainPlatformService';

type KnownOperation = Pick<ChainOperation, 'operationId' | 'state'> &
  Partial<Pick<ChainOperation, 'safeToRetry' | 'transactionHash'>>;

/** A write that is not a verified success: failed, expired, or still on its way. */
export class ChainOperationWriteError extends Error {
  override name = 'ChainOperationWriteError';
  readonly operationId: string;
  readonly operationState: ChainOperationState;
  /** True only when the write surely moved nothing and never will: of a pending one no record can say so. */
  readonly safeToRetry: boolean;
  readonly transactionHash: string | undefined;
  /** The write may still land: it must not be sent again. */
  readonly isPending: boolean;
  constructor(message: string, operation: KnownOperation, isPending: boolean) {
    super(message);
    this.operationId = operation.operationId;
    this.operationState = operation.state;
    this.safeToRetry = operation.safeToRetry === true && !isPending;
    this.transactionHash = operation.transactionHash;
    this.isPending = isPending;
  }
}
