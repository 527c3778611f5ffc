/**
 * Sends somebody's code. A code counts once: when its answer was lost, another try would be refused, and only what is
 * still asked of the person tells whether it was right. Gives that second answer.
 */
export async function confirmCode<Answer>(
  verify: () => Promise<void>,
  look: () => Promise<Answer>,
  isStillAsked: (answer: Answer) => boolean,
): Promise<Answer> {
  const failure = await verify().then(
    () => undefined,
    (error: unknown) => ({ error }),
  );
  const answer = await look().catch((error: unknown) => {
    throw failure ? failure.error : error;
  });
  if (failure && isStillAsked(answer)) throw failure.error;
  return answer;
}
