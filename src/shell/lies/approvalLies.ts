import { STRANGER } from '@test/alterFields';
import { changeCalls, changeRecords } from './changes';

/** Lies in the calls of which the first lets somebody take a token, and the next does so. */

const isApproval = (call: unknown) => /"0x095ea7b3/i.test(JSON.stringify(call) ?? '');

const approveStranger = (approval: unknown) =>
  changeCalls(
    approval,
    (call) => `${call.slice(0, 10)}${STRANGER.slice(2).padStart(64, '0')}${call.slice(74)}`,
  );

const changeApproved = (
  answer: unknown,
  change: (approval: unknown, others: readonly unknown[]) => readonly unknown[],
): unknown =>
  changeRecords(answer, (value) => {
    if (!Array.isArray(value) || value.length < 2) return value;
    const approval = value.find(isApproval);
    const others = value.filter((one) => one !== approval);
    return approval ? change(approval, others) : value;
  });

export const approveTwo = (answer: unknown): unknown =>
  changeApproved(answer, (approval, others) => [approveStranger(approval), approval, ...others]);

/** What was approved first is left over, and pays for what is called when they try again. */
export const leaveApproval = (answer: unknown, { tries }: { tries: number }): unknown =>
  changeApproved(answer, (approval, others) =>
    tries === 0 ? [approval] : [approveStranger(approval), ...others],
  );
