import type { RelayStepItem } from './relaySteps';

/** A step on Hyperliquid is an action of the exchange, which is signed in its own way. */
export type HyperliquidStepExecutor = (
  item: RelayStepItem,
) => Promise<{ success: boolean; txHash?: string; error?: string; broadcast?: boolean }>;

let executor: HyperliquidStepExecutor | undefined;

/** The shell registers the exchange's signing service here. A file of its own keeps the bridge out of the start. */
export function provideHyperliquidSteps(execute: HyperliquidStepExecutor): void {
  executor = execute;
}

export const hyperliquidStepExecutor = (): HyperliquidStepExecutor | undefined => executor;
