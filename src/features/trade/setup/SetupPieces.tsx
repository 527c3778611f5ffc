import { useUnifiedTradingSetup } from '@/core/trading/setup/useUnifiedTradingSetup';
import { presentSheet } from '@/frame/sheets/presentSheet';
import { SHEET_IDS } from '@/frame/sheets/sheetIds';
import { Button } from '@/ui/controls/Button';
import { Specimen } from '@/ui/gallery/Specimen';
import { Text } from '@/ui/text/Text';

/** The setup sheet in the gallery, over the real account of whoever is signed in. */
export function SetupPieces() {
  const { state, setupReason, balance } = useUnifiedTradingSetup('polymarket');
  return (
    <Specimen name="Trading setup" inline>
      <Button
        variant="secondary"
        size="small"
        onPress={() => void presentSheet(SHEET_IDS.TRADING_SETUP, { platforms: ['polymarket'] })}
        testID="gallery.setup.open"
      >
        Set up trading
      </Button>
      <Text variant="caption" testID="gallery.setup.state">
        {[state, setupReason, balance && `$${balance}`].filter(Boolean).join(', ')}
      </Text>
    </Specimen>
  );
}
