import { type Href, router } from 'expo-router';

/** What a send starts with. A token needs its address and its chain; without them it is cash. */
interface SendParams {
  tokenAddress?: string;
  chain?: string;
  enableTokenSelection?: boolean;
  /** Who opens it, for reports: "portfolio_withdraw". */
  entryPoint?: string;
}

export const openSendModal = (params?: SendParams): void => router.push(addressOf(params));

/** Leaves nothing of the present screen to come back to. */
export const replaceWithSendModal = (params?: SendParams): void => router.replace(addressOf(params));

/** Opens the receipt of a send whose end is not known yet. */
export const openPendingSend = (pending: string): void =>
  router.push({ pathname: '/send', params: { pending } } as Href);

function addressOf({ enableTokenSelection, ...texts }: SendParams = {}): Href {
  const params = Object.fromEntries(Object.entries(texts).filter(([, text]) => text));
  if (enableTokenSelection !== undefined) params.enableTokenSelection = String(enableTokenSelection);
  return { pathname: '/send', params } as Href;
}
