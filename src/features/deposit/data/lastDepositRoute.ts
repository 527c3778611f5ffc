import * as v from 'valibot';
import { parseJson } from '@/core/records';
import { personHome } from '@/core/stores/homes';

const LastRoute = v.object({ optionId: v.string(), networkKey: v.string() });

/** What the person last sent to a balance, and over which network. */
export type LastDepositRoute = v.InferOutput<typeof LastRoute>;

const keyOf = (userId: string | number, destination: string) =>
  `funding:last-deposit-route:${userId}:${destination}`;

/** Null when there is none that can be read. Never fails. */
export async function readLastDepositRoute(
  userId: string | number,
  destination: string,
): Promise<LastDepositRoute | null> {
  const text = await personHome.async.getItem(keyOf(userId, destination)).catch(() => null);
  const stored = v.safeParse(LastRoute, text && parseJson(text));
  return stored.success ? stored.output : null;
}

/** Never fails: without it, the next visit only starts elsewhere. */
export async function saveLastDepositRoute(
  userId: string | number,
  destination: string,
  route: LastDepositRoute,
): Promise<void> {
  await personHome.async.setItem(keyOf(userId, destination), JSON.stringify(route)).catch(() => undefined);
}
