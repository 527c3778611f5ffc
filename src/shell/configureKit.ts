import { chainLogos } from '@/core/sdk/chainLogos';
import { formatters } from '@/core/sdk/formatters';
import { isTokenVerified } from '@/core/sdk/listedTokens';
import { provideAssetMarks } from '@/ui/display/assetMarks';
import { setDollarFormatter } from '@/ui/display/priceText';

/** The kit knows nothing of markets, money or people; what it needs to draw them is handed to it here. */
export function configureKit(): void {
  provideAssetMarks({ chainLogos, isTokenVerified });
  setDollarFormatter((value) => formatters.formatPrice(value, { includeSymbol: true }));
}
