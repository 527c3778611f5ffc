import { defineState, type Sandbox } from '../../sandbox.ts';

/** How purchases with ordinary money go for one person, until they go as usual again. */
export interface RampSteering {
  /** Where the backend thinks that the person is. */
  country: string;
  payment: (typeof PAYMENT_ENDS)[number];
  quotes: (typeof QUOTE_KINDS)[number];
  /** How long after a payment the backend hears of it. Until then it takes its checkout for one that nobody has paid. */
  heardAfterMs: number;
  /** MoonPay asks people to accept a text that the app does not know. */
  hasUnknownDisclosure: boolean;
  /** Checkouts name a return address that no app should trust. */
  hasUnsafeReturn: boolean;
  /** The page of a preview stands on a host that is not the provider's. */
  hasForeignPreview: boolean;
}

/**
 * "refused" is declined without that word, as by most banks; "challenged" asks the person to prove themselves first; "refunded"
 * takes the money and gives it back, as a bank transfer with the wrong name or amount.
 */
export const PAYMENT_ENDS = ['paid', 'declined', 'refused', 'challenged', 'refunded'] as const;
/** "costly" takes a quarter of the payment; "short-lived" ends within seconds. */
export const QUOTE_KINDS = ['usual', 'costly', 'short-lived'] as const;

const USUAL: RampSteering = {
  country: 'US',
  payment: 'paid',
  quotes: 'usual',
  heardAfterMs: 0,
  hasUnknownDisclosure: false,
  hasUnsafeReturn: false,
  hasForeignPreview: false,
};

const steered = defineState(() => new Map<string, RampSteering>());

export const rampSteering = (sandbox: Sandbox, personId: string | undefined): RampSteering =>
  steered(sandbox).get(personId ?? '') ?? USUAL;

/** Without wishes, everything goes as usual again. */
export function steerRamp(sandbox: Sandbox, personId: string, wishes?: Partial<RampSteering>): void {
  if (wishes) steered(sandbox).set(personId, { ...rampSteering(sandbox, personId), ...wishes });
  else steered(sandbox).delete(personId);
}
