let opener: (() => unknown) | undefined;

/** The deposit flow hands over its `openPredictionDeposit` here. Without it, "Deposit to Trade" opens nothing. */
export function providePredictionDeposit(open: () => unknown): void {
  opener = open;
}

export const canOpenDeposit = (): boolean => opener !== undefined;

export function openDeposit(): void {
  opener?.();
}
