/** Somebody may take what a wallet has. All addresses are in small letters. */
export interface UnknownApproval {
  /** The token, or the contract that holds the shares. */
  holder: string;
  taker: string;
}

/** What only the person can decide: about approvals, or about a transaction of which nothing is told but its hash. */
export type ApprovalQuestion = { approvals: readonly UnknownApproval[] } | { hash: string; wallet: string };

type Ask = (question: ApprovalQuestion) => Promise<boolean>;

let ask: Ask = async () => false;

/** The core doesn't see the screen: the shell tells how to ask. */
export function provideApprovalQuestion(next: Ask): void {
  ask = next;
}

/** Whether the person agrees. `askingPerson` knows when to ask them. */
export const askAboutApproval: Ask = (question) => ask(question);
