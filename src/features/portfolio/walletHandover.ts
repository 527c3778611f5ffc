import { firstParam, type RouteParam } from '@/frame/routeParams';

export interface HandoverParams {
  /** "add", "reimport", or any other text for the accounts themselves. */
  wallets?: RouteParam;
  accountId?: RouteParam;
  returnAfterReimport?: RouteParam;
}

/** The parameters of "/connected-accounts" for a link that asks the portfolio for them; none for any other link. */
export function getWalletHandover(params: HandoverParams): Record<string, string> | undefined {
  const wallets = firstParam(params.wallets);
  const accountId = firstParam(params.accountId);
  if (!wallets) return undefined;
  if (wallets === 'add') return { add: '1' };
  if (wallets !== 'reimport' || !accountId) return {};
  const returns = firstParam(params.returnAfterReimport) === '1';
  return { reimport: '1', accountId, ...(returns && { returnAfterReimport: '1' }) };
}
