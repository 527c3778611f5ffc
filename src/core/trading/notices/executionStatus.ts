/** The words in which every trade's outcome is told, unless a caller knows better ones. */
export const predictionExecutionCopy = {
  preparing: { title: 'Preparing order', detail: 'Checking the terms before authorization.' },
  authorization: { title: 'Authorization required', detail: 'Review and authorize to continue.' },
  submitted: { title: 'Order submitted', detail: 'Waiting for fill confirmation.' },
  matched: { title: 'Order matched', detail: 'Waiting for trade confirmation.' },
  confirming: { title: 'Confirming trade', detail: 'Waiting for final confirmation.' },
  checking: {
    title: 'Checking your position',
    detail: 'The order is saved. Its result is still being checked.',
  },
  partial: {
    title: 'Partially filled',
    detail: 'Only part of the order filled. Check Orders for the remaining amount.',
  },
  filled: { title: 'Order filled', detail: 'The fill is confirmed.' },
  failed: { title: 'Order failed', detail: 'The venue did not complete this order.' },
  cancelled: { title: 'Order cancelled', detail: 'Any earlier fills remain in your positions.' },
  unfilled: { title: 'Order unfilled', detail: 'No shares were filled.' },
  unknown: { title: 'Order status unconfirmed', detail: 'Check Orders before placing another order.' },
} as const;

export type PredictionExecutionStatus = keyof typeof predictionExecutionCopy;
