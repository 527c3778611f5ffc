import type { RampTransaction } from '../../status/transactionStatus';
import type { AddCardEvent, ChallengeEvent, ConnectEvent, PaymentEvent } from '../kit/frames';
import type { MoonPayStoredCard } from '../kit/kitRecords';
import { readPaymentResult } from '../paymentResult';
import { authorizePayment } from './authorizePayment';
import { type CheckoutOptions, createRun, endWith, mayHavePaid } from './checkoutRun';
import { checkConnection } from './connectAccount';
import { hearAddCard, hearChallenge, hearConnect, hearPayment } from './frameEvents';
import { settlePayment } from './lookUpPayment';
import { showAddCard, showOffer, updateOffer } from './requestQuote';

/** One checkout with the provider, without its screens: `store` has what they show. Each call ends with what it set off. */
export function createMoonPayCheckout(options: CheckoutOptions) {
  const run = createRun(options);
  const { store } = run;
  return {
    store,
    start: () => checkConnection(run),
    /** The sheet has gone. A payment that may have been made is still looked up, so that it can be followed. */
    leave() {
      run.isLeft = true;
      void run.payment?.leave();
    },
    authorize: () => authorizePayment(run),
    updateOffer: () => updateOffer(run),
    checkAgain: () => settlePayment(run),
    addCard: () => showAddCard(run),
    async chooseCard(card: MoonPayStoredCard) {
      if (mayHavePaid(run)) return;
      store.setState({ card });
      await showOffer(run);
    },
    /** The app goes on following the order while its first words still stand here. */
    hearOrder(order: RampTransaction) {
      if (store.getState().end?.kind === 'pending') endWith(run, readPaymentResult(order));
    },
    hearConnect: (event: ConnectEvent) => hearConnect(run, event),
    hearAddCard: (event: AddCardEvent) => hearAddCard(run, event),
    hearPayment: (event: PaymentEvent) => hearPayment(run, event),
    hearChallenge: (event: ChallengeEvent) => hearChallenge(run, event),
  };
}

export type MoonPayCheckout = ReturnType<typeof createMoonPayCheckout>;
