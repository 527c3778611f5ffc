/*
 * Builds the picture URL of a coin from its trimmed, upper-cased name, escaped so that a slash
 * cannot open another folder. A blank name gives undefined.
 */
import { COIN_IMAGES_URL } from '@/core/hyperliquid/endpoints';

function coinImage(coin: string | null | undefined, suffix: (symbol: string) => string): string | undefined {
  const symbol = coin?.trim().toUpperCase();
  // Anybody can list a token and choose its name.
  return symbol
    ? `${COIN_IMAGES_URL}/${encodeURIComponent(symbol).replaceAll('%3A', ':')}${suffix(symbol)}.svg`
    : undefined;
}

export function getHyperliquidSpotCoinLogoURL(coin?: string | null): string | undefined {
  // "hype" gives "HYPE_spot.svg", but USDC stays "USDC.svg".
  return coinImage(coin, (symbol) => (symbol === 'USDC' ? '' : '_spot'));
}

export function getHyperliquidPerpCoinLogoURL(coin?: string | null): string | undefined {
  return coinImage(coin, () => '');
}
