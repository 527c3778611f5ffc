import { CompactSection } from '@/ui/display/CompactSection';
import { ConvertibleAssetRow } from '@/ui/display/ConvertibleAssetRow';
import { MotionListRow } from '@/ui/motion/MotionDetails';

export function RowPieces() {
  return (
    <>
      <CompactSection title="Wallet tokens" caption="What you can turn into cash">
        <ConvertibleAssetRow
          state="ready"
          symbol="ETH"
          detail="0.412 ETH on Base"
          value="$1,320.10"
          chainID="base"
          onConvert={() => undefined}
        />
        <ConvertibleAssetRow
          state="blocked"
          symbol="BONK"
          detail="1,204,118 BONK on Solana"
          value="$0.42"
          reason="Too small"
          chainID="solana"
        />
      </CompactSection>
      <CompactSection title="Connection">
        <MotionListRow title="Prices" value="Live" />
        <MotionListRow title="Orders" value="Live" />
      </CompactSection>
    </>
  );
}
