import { chainLogos } from '@/core/sdk/chainLogos';
import { formatters } from '@/core/sdk/formatters';
import { isTokenVerified } from '@/core/sdk/listedTokens';
import { onSignedOut } from '@/core/signOut';
import { provideAssetMarks } from '@/ui/display/assetMarks';
import { setDollarFormatter } from '@/ui/display/priceText';
import { dismissAllToasts } from '@/ui/feedback/toastLayer';

/** The kit knows nothing of markets, money or people; what it has to draw of them is told to it here, once. */
provideAssetMarks({ chainLogos, isTokenVerified });
setDollarFormatter((value) => formatters.formatPrice(value, { includeSymbol: true }));
onSignedOut('toasts', dismissAllToasts);
