import { createContext, type ReactNode, useContext, useState } from 'react';
import { TraderInsightsClient } from '@/core/predictions/insights/TraderInsightsClient';
import { PREDICTIONS_BASE_URL, predictionsAuthOptions } from '@/core/predictions/predictionsClient';

interface TraderInsights {
  insightsClient: TraderInsightsClient | null;
}

const TraderInsightsContext = createContext<TraderInsights>({ insightsClient: null });

/** One for the whole run, whoever is signed in: only the tokens that it asks for change. */
let client: TraderInsightsClient | undefined;

function getClient(): TraderInsightsClient {
  client ??= new TraderInsightsClient({ baseUrl: PREDICTIONS_BASE_URL, ...predictionsAuthOptions });
  return client;
}

/** Gives everything below it the client for the analytics of traders. */
export function TraderInsightsProvider({ children }: { children: ReactNode }) {
  const [insights] = useState<TraderInsights>(() => ({ insightsClient: getClient() }));
  return <TraderInsightsContext value={insights}>{children}</TraderInsightsContext>;
}

/** Null outside the provider. */
export const useTraderInsightsClient = (): TraderInsightsClient | null =>
  useContext(TraderInsightsContext).insightsClient;
