/*
 * Ends a 4h and a daily round of BTC through the sandbox's own route and checks the refusals, the
 * payouts and the round that follows.
 */
import { connectSandbox } from '@test/sandbox';
import { givePosition } from '../../testing/givePosition.ts';
import { findRound, roundAt } from '../../world/markets/roundRecords.ts';
import { redeem } from '../../world/venue/venueAccount.ts';

test('a round that is ended early pays, and its series goes on at once', async () => {
  const sandbox = connectSandbox();
  const { person } = sandbox.signIn();
  const end = async (round: string | undefined, outcome: string) => {
    const response = await sandbox.fetch('http://sandbox/sandbox/rounds/end', {
      method: 'POST',
      headers: { 'content-type': 'application/json' },
      body: JSON.stringify({ round, outcome }),
    });
    return { status: response.status, ...(await response.json()) };
  };
  const [daily, short] = [roundAt(sandbox, 'BTC', 'daily'), roundAt(sandbox, 'BTC', '4h')];
  const tokens = [daily, short].flatMap((round) =>
    ([0, 1] as const).map(
      (outcome) => givePosition(sandbox, person.id, { market: round?.market, outcome }).tokenId,
    ),
  );
  // The refused split leaves the 4h round running, so the DOWN after it still goes through.
  expect((await end(short?.slug, 'SPLIT')).status).toBe(400);
  const { data } = await end(short?.slug, 'DOWN');
  await end(daily?.slug, 'SPLIT');
  expect((await end(daily?.slug, 'UP')).status).toBe(409);
  // The tokens come as daily 0, daily 1, 4h 0, 4h 1. The split pays 0.5 for either daily outcome;
  // DOWN makes outcome 0 worth 0 and outcome 1 worth 1.
  expect(tokens.map((tokenId) => redeem(sandbox, person.id, tokenId).price)).toEqual([0.5, 0.5, 0, 1]);
  expect(roundAt(sandbox, 'BTC', '4h')?.slug).toBe(data.next);
  expect(findRound(sandbox, data.next)?.event.startsAt).toBeLessThanOrEqual(sandbox.now());
  await sandbox.disconnect();
});
