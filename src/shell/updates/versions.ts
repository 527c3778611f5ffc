import * as v from 'valibot';
import { readText } from '@/core/records';
import { anyRecord } from '@/core/schemas';
import type { AppVersionRecord } from '@/core/sdk/appVersion';
import { askBackend } from '@/core/sdk/askBackend';
import { build } from '@/platform/build';

export interface ForceUpdateRequirement {
  /** "ota": the newest bundle over the air; "store": a newer version from the store. */
  type: 'ota' | 'store';
  /** The backend's own words for it. */
  message?: string;
}

const INSTALLED_VERSION = build.version ?? '1.0.0';

/** 1 when `a` is the newer one, -1 when it is the older one. A piece that is no number decides nothing. */
export function compareVersions(a: string, b: string): -1 | 0 | 1 {
  const [left, right] = [a.split('.'), b.split('.')];
  for (let index = 0; index < Math.max(left.length, right.length); index += 1) {
    const difference = Number(left[index] ?? 0) - Number(right[index] ?? 0);
    if (difference > 0) return 1;
    if (difference < 0) return -1;
  }
  return 0;
}

export function checkIfForceUpdateNeeded(installed: string, minimum: string): boolean {
  return compareVersions(installed, minimum) === -1;
}

/** Both kinds can be demanded at once. */
export type UpdateDemands = Partial<Record<ForceUpdateRequirement['type'], ForceUpdateRequirement>>;

/** What the backend demands of this installed version. */
export function readUpdateDemands(record: AppVersionRecord): UpdateDemands {
  const message = readText(record.message);
  const minimum = readText(record.minRequiredVersion);
  const demands: UpdateDemands = {};
  if (record.forceOTA === true) demands.ota = { type: 'ota', message };
  if (minimum && checkIfForceUpdateNeeded(INSTALLED_VERSION, minimum))
    demands.store = { type: 'store', message };
  return demands;
}

const Answer = v.object({ success: v.literal(true), data: anyRecord() });

/** Asks the backend now, and leaves the cached record alone. Null when it has nothing to say. */
export async function checkAppStoreVersion(): Promise<{
  needsUpdate: boolean;
  forceUpdate: ForceUpdateRequirement | null;
} | null> {
  const answer = await askBackend(Answer, '/app-versions', { isPublic: true }).catch(() => null);
  if (!answer) return null;
  const { ota, store } = readUpdateDemands(answer.data);
  const forceUpdate = ota ?? store;
  if (forceUpdate) return { needsUpdate: true, forceUpdate };
  const newest = readText(answer.data.android);
  return newest
    ? { needsUpdate: compareVersions(INSTALLED_VERSION, newest) === -1, forceUpdate: null }
    : null;
}
