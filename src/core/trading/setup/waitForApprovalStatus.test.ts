import { startAppTime } from '@test/appTime';
import { waitForApprovalStatus } from './waitForApprovalStatus';

const [MISSING, READY] = [{ needsApproval: true }, { needsApproval: false }];

test.each([
  ['the first look fails', [undefined, READY], READY, 2],
  ['each second look fails, the last one included', [MISSING, undefined], MISSING, 6],
  ['every look fails', [undefined], undefined, 6],
])('when %s, the others tell', async (_, answers, expected, count) => {
  startAppTime(() => false);
  let looks = 0;
  const getApprovalStatus = async () => {
    const answer = answers[looks % answers.length];
    looks += 1;
    if (answer) return answer;
    throw new Error('Not now');
  };
  const status = waitForApprovalStatus({ service: { getApprovalStatus }, address: '0x1' });
  expect(await status.catch(() => undefined)).toEqual(expected);
  expect(looks).toBe(count);
});
