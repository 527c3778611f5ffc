import * as v from 'valibot';
import { captureHandledError } from '@/core/analytics/errors/handledErrors';
import { parseJson } from '@/core/records';
import { noteOwner, type WorkOwner } from '@/core/session/owner';
import { deviceHome } from '@/core/stores/homes';
import { translate } from '@/core/translate';
import { UndecidedError } from '@/core/wallet/signing/review';
import { SerialQueue } from '@/platform/SerialQueue';
import { type ApprovalQuestion, askAboutApproval, type UnknownApproval } from './approvalQuestion';

/**
 * The venue adds contracts every few months. One that the app doesn't know is approved once the person has agreed to it: they
 * read what it may take, and its address.
 */

/** What was agreed to stays on the device: these contracts may still take what they were allowed. */
const itemOf = (subject: string | null) => `nuvra.venue.agreed-approvals.v1.${subject}`;
const Agreed = v.fallback(v.array(v.string()), []);

const readAgreed = (): readonly string[] =>
  v.parse(Agreed, parseJson(deviceHome.fast.getItem(itemOf(noteOwner().subject)) ?? ''));

const nameOf = ({ holder, taker }: UnknownApproval): string => `${holder}/${taker}`;

const namesIn = (question: ApprovalQuestion): string[] =>
  'hash' in question ? [question.hash] : question.approvals.map(nameOf);

function isDecided(question: ApprovalQuestion): boolean {
  const agreed = readAgreed();
  return namesIn(question).every((name) => agreed.includes(name));
}

/** Whether the signed-in person has let a contract take something of theirs that the app doesn't know. */
export const isAgreedTaker = (contract: string): boolean =>
  readAgreed().some((name) => name.endsWith(`/${contract.toLowerCase()}`));

export const isAgreedApproval = (approval: UnknownApproval): boolean => isDecided({ approvals: [approval] });

class OpenQuestionError extends UndecidedError {
  constructor(readonly question: ApprovalQuestion) {
    super('trading approvals', namesIn(question));
    // Whoever works on the app learns so of new contracts.
    captureHandledError(this, {
      location: 'venue.unknownApproval',
      level: 'info',
      context: { asked: namesIn(question) },
      deduplicate: true,
    });
  }
}

/** For reviews: refuses what the person has not agreed to, in a way that `askingPerson` understands. */
export function needAgreement(question: ApprovalQuestion): void {
  if (!isDecided(question)) throw new OpenQuestionError(question);
}

/** One at a time: the answer to one may be that to the next. */
const questions = new SerialQueue();

async function decide(question: ApprovalQuestion, owner: WorkOwner): Promise<boolean> {
  if (!owner.isCurrent()) return false;
  if (isDecided(question)) return true;
  const isAgreed = await askAboutApproval(question);
  if (isAgreed && owner.isCurrent()) {
    const names = [...new Set([...readAgreed(), ...namesIn(question)])];
    deviceHome.fast.setItem(itemOf(owner.subject), JSON.stringify(names));
  }
  return isAgreed;
}

/**
 * Does a step that may have to approve what only the person can decide about, and asks them, if they are there. What was prepared
 * grows old while they read: once they have agreed, the step begins anew. Nothing of it may have left before its reviews.
 */
export async function askingPerson<Result>(
  isThere: () => boolean,
  step: () => Promise<Result>,
): Promise<Result> {
  const owner = noteOwner();
  for (;;) {
    try {
      return await step();
    } catch (error) {
      if (!(error instanceof OpenQuestionError) || !isThere()) throw error;
      const { question } = error;
      if (await owner.settle(questions.run(() => decide(question, owner)))) continue;
      error.message = translate(
        'venueApproval.notAllowed',
        'Polymarket still waits for your approval. Nothing was signed.',
      );
      throw error;
    }
  }
}
