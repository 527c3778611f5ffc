import { t } from '@/ui/language';
import type { InputActionNotice } from '../../modal/modalConfig';
import type { BuyWarnings } from '../pricing/bookWarnings';

const danger = (key: string, icon: string, message: string) => ({
  key,
  tone: 'danger' as const,
  icon,
  message,
});
const warning = (key: string, icon: string, message: string) => ({
  key,
  tone: 'warning' as const,
  icon,
  message,
});

/** The worst thing that is wrong with the book, and only that. */
export function getWarningNotice(warnings: BuyWarnings): InputActionNotice | undefined {
  const { staleAgeSeconds: age, liquidityFormatted: liquidity } = warnings;
  const spread = warnings.spreadFormatted ?? t('sheets.predictionBuy.warnings.spreadWide', 'wide');
  if (warnings.showCriticallyStale) {
    return danger(
      'critically-stale',
      'time-outline',
      t('sheets.predictionBuy.warnings.staleCompact', 'Prices are {{age}} seconds old and may have moved', {
        age: String(age ?? t('sheets.predictionBuy.warnings.ageOver60', 'over 60')),
      }),
    );
  }
  if (warnings.showNoSellers) {
    return danger(
      'no-sellers',
      'alert-circle-outline',
      t(
        'sheets.predictionBuy.warnings.noSellersCompact',
        'Nobody is selling. A limit order can wait for one.',
      ),
    );
  }
  if (warnings.showOneSidedBook) {
    return warning(
      'one-sided',
      'swap-horizontal-outline',
      t(
        'sheets.predictionBuy.warnings.oneSidedBookCompact',
        'No buyers to sell back to · {{liquidity}} on offer',
        { liquidity },
      ),
    );
  }
  if (warnings.showDangerSpread) {
    return danger(
      'very-wide-spread',
      'warning',
      t(
        'sheets.predictionBuy.warnings.veryWideSpreadDepth',
        'Very wide spread of {{spread}} · {{liquidity}} on offer',
        { spread, liquidity },
      ),
    );
  }
  if (warnings.showPriceImpact) {
    return warning(
      'thin-depth',
      'layers-outline',
      t('sheets.predictionBuy.warnings.thinDepthCompact', 'Only {{liquidity}} is on offer near this price', {
        liquidity,
      }),
    );
  }
  if (warnings.showHighSpread) {
    return warning(
      'wide-spread',
      'alert-circle',
      t('sheets.predictionBuy.warnings.wideSpreadCompact', 'Spread is {{spread}}: selling back costs more', {
        spread,
      }),
    );
  }
  if (!warnings.showStale) return undefined;
  return warning(
    'stale',
    'time-outline',
    t('sheets.predictionBuy.warnings.outdatedCompact', 'Prices were last updated {{age}} seconds ago', {
      age: String(age ?? t('sheets.predictionBuy.warnings.ageOver30', 'over 30')),
    }),
  );
}
