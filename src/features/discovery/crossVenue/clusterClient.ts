import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { PREDICTIONS_BASE_URL } from '@/core/predictions/predictionsClient';
import { isRecord } from '@/core/records';
import { sendToBackend } from '@/core/sdk/sendToBackend';
import {
  ClusterDetailSchema,
  ClusterPageSchema,
  type CrossVenueClusterDetail,
  type CrossVenueClusterPage,
} from './clusterRecords';

const CLUSTERS_PATH = '/api/v1/predictions/cross-venue/clusters';
export const CLUSTER_PAGE_SIZE = 6;
const LARGEST_PAGE = 100;

export class CrossVenueHttpError extends Error {
  override readonly name = 'CrossVenueHttpError';
  readonly status: number;
  readonly code?: string;
  /** The server says that asking again may help. */
  readonly retryable: boolean;

  constructor(message: string, status: number, code?: string, retryable = false) {
    super(message);
    this.status = status;
    this.code = code;
    this.retryable = retryable;
  }
}

interface ClusterPageOptions {
  limit?: number | null;
  cursor?: string | null;
  signal?: AbortSignal;
}

export function fetchCrossVenueClusters({
  limit,
  cursor,
  signal,
}: ClusterPageOptions = {}): Promise<CrossVenueClusterPage> {
  const size = Math.min(Math.max(Math.floor(limit ?? CLUSTER_PAGE_SIZE), 1), LARGEST_PAGE);
  const query = new URLSearchParams({ limit: String(size), ...(cursor && { cursor }) });
  return read(`?${query}`, ClusterPageSchema, signal);
}

export const fetchCrossVenueCluster = (
  clusterId: string,
  signal?: AbortSignal,
): Promise<CrossVenueClusterDetail> => read(`/${segment(clusterId)}`, ClusterDetailSchema, signal);

/** Matches are the same for everybody: no access token is sent. */
async function read<Body>(
  rest: string,
  schema: v.GenericSchema<unknown, Body>,
  signal?: AbortSignal,
): Promise<Body> {
  const request = { headers: { Accept: 'application/json' }, signal };
  return await sendToBackend(`${PREDICTIONS_BASE_URL}${CLUSTERS_PATH}${rest}`, request, async (response) => {
    if (!response.ok) throw await parseHttpError(response);
    const body = v.safeParse(schema, await response.json());
    if (!body.success) throw new Error('Invalid cross-venue cluster response');
    return body.output;
  });
}

async function parseHttpError(response: Response): Promise<CrossVenueHttpError> {
  const body: unknown = await response.json().catch(() => undefined);
  const { message, code, retryable } = isRecord(body) && isRecord(body.error) ? body.error : {};
  return new CrossVenueHttpError(
    typeof message === 'string' ? message : 'Cross-venue markets are temporarily unavailable.',
    response.status,
    typeof code === 'string' ? code : undefined,
    Boolean(retryable),
  );
}
