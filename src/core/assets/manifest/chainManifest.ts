import * as v from 'valibot';
import { parseNumeric } from '@/core/records';
import { AnyText, FilledText, IdText, KnownFigure, maybe } from '@/core/schemas';

const icon = v.fallback(
  v.object({
    url: AnyText,
    /** Shown while the picture is missing. */
    fallback: AnyText,
  }),
  { url: '', fallback: '' },
);

const nativeAsset = v.object({
  kind: v.fallback(v.literal('native'), 'native'),
  symbol: FilledText,
  name: AnyText,
  decimals: v.pipe(KnownFigure, v.integer(), v.minValue(0)),
  icon,
});
export type ChainNativeAsset = v.InferOutput<typeof nativeAsset>;

/** Each template holds one placeholder: {address}, {transaction} or {token}. Without one there is no link. */
const explorer = v.fallback(
  v.object({
    name: AnyText,
    baseUrl: AnyText,
    addressTemplate: AnyText,
    transactionTemplate: AnyText,
    tokenTemplate: AnyText,
  }),
  { name: '', baseUrl: '', addressTemplate: '', transactionTemplate: '', tokenTemplate: '' },
);

const descriptor = v.object({
  key: v.string(),
  /** "solana" or "eip155": which of the person's addresses belongs to the chain. */
  family: v.string(),
  networkId: IdText,
  /** The chain's id at the Relay bridge. Without one, an EVM chain goes by its `networkId` there. */
  relayNetworkId: maybe(v.pipe(KnownFigure, v.safeInteger(), v.minValue(1))),
  name: v.string(),
  shortName: v.string(),
  nativeAsset,
  explorer,
  icon,
});

export type ChainMetadataDescriptor = v.InferOutput<typeof descriptor>;

/** The chains that the app shows and serves, in the order in which it presents them. */
export interface ChainManifest {
  schemaVersion: number;
  chains: ChainMetadataDescriptor[];
}

const answer = v.object({ schemaVersion: v.optional(v.unknown()), chains: v.array(v.unknown()) });

const OLDEST_SCHEMA = 2;

/** Reads the backend's manifest. Malformed chains are dropped; a malformed whole fails. */
export function normalizeChainMetadataManifest(body: unknown): ChainManifest {
  if (!v.is(answer, body)) throw new Error('The chain metadata response is invalid.');
  const schemaVersion = parseNumeric(body.schemaVersion) ?? 0;
  if (!Number.isSafeInteger(schemaVersion) || schemaVersion < OLDEST_SCHEMA) {
    throw new Error('The chain metadata schema is unsupported.');
  }
  const chains = body.chains.flatMap((entry) => {
    const read = v.safeParse(descriptor, entry);
    if (!read.success) return [];
    const { relayNetworkId, ...chain } = read.output;
    return [relayNetworkId === undefined ? chain : read.output];
  });
  return { schemaVersion, chains };
}

export function findChainDescriptor(
  manifest: ChainManifest,
  key: string | null | undefined,
): ChainMetadataDescriptor | undefined {
  return manifest.chains.find((chain) => chain.key === key);
}

type ExplorerLinkKind = 'address' | 'transaction' | 'token';

/** The explorer's page of an address, a transaction or a token; null when the manifest can name none. */
export function buildExplorerUrl(
  manifest: ChainManifest,
  chain: string | null | undefined,
  kind: ExplorerLinkKind,
  value: string | null | undefined,
): string | null {
  const name = kind === 'address' || kind === 'transaction' ? kind : 'token';
  const template = findChainDescriptor(manifest, chain)?.explorer[`${name}Template`];
  const placeholder = `{${name}}`;
  if (!value || !template?.includes(placeholder)) return null;
  try {
    return template.replace(placeholder, encodeURIComponent(value));
  } catch {
    // Half of a surrogate pair cannot be encoded.
    return null;
  }
}
