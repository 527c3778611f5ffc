import { useQuery } from '@tanstack/react-query';
import * as v from 'valibot';
import { useAuth } from '@/core/auth/AuthProvider';
import { isRecord } from '@/core/records';
import { FilledText, KnownFigure, maybe } from '@/core/schemas';
import { tokenKeys } from '@/core/sdk/listedTokens';
import { useNuvraSDK } from '@/core/sdk/NuvraSDKProvider';
import { readAnswer } from '@/core/sdk/readAnswer';
import type { TokenService } from '@/core/sdk/tokens/TokenService';

const text = maybe(FilledText);
const tokenMetadata = v.object({
  address: FilledText,
  name: text,
  symbol: text,
  chain: text,
  decimals: maybe(v.pipe(KnownFigure, v.integer(), v.minValue(0))),
  logoURI: text,
  logo_uri: text,
});

export type TokenMetadata = v.InferOutput<typeof tokenMetadata>;

const IDLE_KEY = ['tokens', 'metadata', 'idle'] as const;

/** What the backend knows of the token at an address; null when it knows no such token. */
export function useTokenMetadata({
  address,
  chain,
  enabled = true,
}: {
  address?: string | null;
  chain?: string | null;
  enabled?: boolean;
}) {
  const tokens = useNuvraSDK().sdk?.tokens;
  const { isAuthenticated } = useAuth();
  const asked = address?.trim() ?? '';
  const chainKey = chain?.toLowerCase();
  return useQuery({
    queryKey: asked ? tokenKeys.metadata(asked.toLowerCase(), chainKey) : IDLE_KEY,
    queryFn: () => fetchTokenMetadata(tokens, asked, chainKey),
    enabled: enabled && asked !== '' && tokens !== undefined && isAuthenticated,
    staleTime: 300_000,
    gcTime: 600_000,
  });
}

async function fetchTokenMetadata(
  tokens: TokenService | undefined,
  address: string,
  chain: string | undefined,
): Promise<TokenMetadata | null> {
  if (!tokens) throw new Error('SDK tokens not initialized');
  const answer = await tokens.getTokenMetadata(address, chain).catch((error: unknown) => {
    if (isRecord(error) && error.status === 404) return null;
    throw error;
  });
  if (answer === null || answer === undefined) return null;
  return readAnswer(tokenMetadata, answer, 'The token metadata response is invalid.');
}
