import { SERVER_URL } from '@/core/sdk/environment';
import { parseSafeCitationUrl } from '../../answer/safeLinks';

/**
 * The one reader for pictures that the assistant names: public ones, and those of the app's own backend, which during
 * development is on this machine.
 */
export const getSafePictureUrl = (url: string | null | undefined): string | null =>
  parseSafeCitationUrl(url) ?? readOwnPicture(url);

export const getSafeComboPickImageUrl = getSafePictureUrl;

function readOwnPicture(url: string | null | undefined): string | null {
  const address = url ? URL.parse(url) : null;
  if (!address || address.username || address.password) return null;
  return address.origin === new URL(SERVER_URL).origin ? address.href : null;
}
