import { Specimen } from '@/ui/gallery/Specimen';
import { UpdateBanner } from './UpdateBanner';

const stay = () => undefined;
const inline = { downloadProgress: 0.6, onRestart: stay, onDismiss: stay, containerStyle: {} };

/** What only a phone gets to see, for the gallery. */
export function UpdatePieces() {
  return (
    <Specimen name="Update banner">
      <UpdateBanner {...inline} isDownloading isUpdateReady={false} />
      <UpdateBanner {...inline} isDownloading={false} isUpdateReady />
    </Specimen>
  );
}
