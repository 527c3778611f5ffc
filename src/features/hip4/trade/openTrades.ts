import { createPersonStore } from '@/core/stores/createStore';

interface OpenTrades {
  /** On their way, perhaps from a screen that has closed. */
  sending: readonly { action: 'buy' | 'sell' }[];
  /** Orders whose answers were lost, until it is known what has become of them. */
  lost: readonly object[];
}

/** As long as there is one, no other is sent, from whichever screen: the person would buy twice. */
export const useOpenHip4Trades = createPersonStore<OpenTrades>(() => ({ sending: [], lost: [] }));

export function isHip4TradeOpen(): boolean {
  const { sending, lost } = useOpenHip4Trades.getState();
  return sending.length + lost.length > 0;
}

/** Lists the trade for as long as the work on it takes. */
export async function whileOpen<List extends keyof OpenTrades, Result>(
  list: List,
  trade: OpenTrades[List][number],
  work: () => Promise<Result>,
): Promise<Result> {
  const change = (update: (trades: readonly object[]) => object[]) =>
    useOpenHip4Trades.setState((trades) => ({ [list]: update(trades[list]) }));
  change((trades) => [...trades, trade]);
  try {
    return await work();
  } finally {
    // The next person's list does not have it.
    change((trades) => trades.filter((one) => one !== trade));
  }
}
