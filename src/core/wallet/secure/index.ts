import { securePolymarketService } from '@/core/chains/venue/securePolymarketService';
import { secureCoreService } from './secureCoreService';
import { secureRelayService } from './secureRelayService';
import { secureTransferService } from './secureTransferService';

/** The services that sign and send for the person, one of each. Both spellings of a name mean the same one. */
export { MPCPinRequiredError } from './securityErrors';
export {
  secureCoreService,
  secureCoreService as SecureCoreService,
  securePolymarketService,
  securePolymarketService as SecurePolymarketService,
  secureRelayService,
  secureRelayService as SecureRelayService,
  secureTransferService,
  secureTransferService as SecureTransferService,
};
