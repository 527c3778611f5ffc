import { TokenImage } from './TokenImage';

export interface AssetDescription {
  symbol: string;
  logoURI?: string;
  chainID?: string;
}

/** The round mark of an asset in a panel that names it. */
export function AssetBadge({ asset, size }: { asset: AssetDescription; size: number }) {
  return <TokenImage {...asset} size={size} verified={false} />;
}
