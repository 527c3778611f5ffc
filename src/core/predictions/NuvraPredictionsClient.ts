import { accountOperations } from './accounts/accountOperations';
import { positionOperations } from './accounts/positionsAndCash';
import { cashOutOperations } from './cashOuts/cashOuts';
import { purchaseOperations } from './purchases/purchases';
import { comboOperations } from './trading/combos';
import { feedOperations } from './trading/feed';
import { marketDataOperations } from './trading/marketData';
import { orderOperations } from './trading/orders';
import { setupOperations } from './trading/setup';
import { type PredictionsClientOptions, PredictionsTransport } from './transport/PredictionsTransport';

const allOperations = (api: PredictionsTransport) => ({
  ...purchaseOperations(api),
  ...cashOutOperations(api),
  ...accountOperations(api),
  ...positionOperations(api),
  ...setupOperations(api),
  ...orderOperations(api),
  ...marketDataOperations(api),
  ...feedOperations(api),
  ...comboOperations(api),
});

class ClientWithOperations extends PredictionsTransport {
  constructor(options: PredictionsClientOptions) {
    super(options);
    Object.assign(this, allOperations(this));
  }
}

/**
 * The client of everything that a signed-in person does with predictions. Its operations stand in one module
 * for each family; the transport that carries them is the class itself.
 */
export type NuvraPredictionsClient = PredictionsTransport & ReturnType<typeof allOperations>;
export const NuvraPredictionsClient = ClientWithOperations as new (
  options: PredictionsClientOptions,
) => NuvraPredictionsClient;
