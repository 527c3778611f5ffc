import { NuvraLogo } from '@/ui/brand/NuvraLogo';
import { Specimen } from '../Specimen';

export function BrandPieces() {
  return (
    <Specimen name="Logo" inline>
      <NuvraLogo size="lg" />
      <NuvraLogo size="sm" />
      <NuvraLogo size={48} variant="icon" />
    </Specimen>
  );
}
