import * as v from 'valibot';
import { segment } from '@/core/backendPaths';
import { isRecord, readText, type UnknownRecord } from '@/core/records';
import { AnyText, anyRecord, FigureOrZero, Flag, validItems } from '@/core/schemas';
import { BaseService } from '../BaseService';
import { NuvraError } from '../NuvraError';
import { readAnswer } from '../readAnswer';

/** How long banners and the spotlight are shown without asking again. */
const CONTENT_LIFETIME = 300000;

const Banner = v.looseObject({
  isActive: Flag,
  /** Higher comes first. */
  priority: FigureOrZero,
  createdAt: AnyText,
});
export type Banner = v.InferOutput<typeof Banner>;

const Banners = v.object({ banners: validItems(Banner) });

const Spotlight = v.looseObject({ token: anyRecord() });
export type Spotlight = v.InferOutput<typeof Spotlight>;

interface Held<Content> {
  content: Content;
  storedAt: number;
}

/** App content and server settings: token categories, feedback, RPC addresses, banners, the spotlighted token. */
export class AppService extends BaseService {
  private banners: Held<Banner[]> | undefined;
  private spotlight: Held<Spotlight | null> | undefined;

  getCategories(): Promise<unknown> {
    return this.get('/categories');
  }

  getTokensByCategory(categoryId: string | number): Promise<unknown> {
    return this.get(`/category/${segment(categoryId)}/tokens`);
  }

  fetchCategoriesAnalysis(): Promise<unknown> {
    return this.get('/categories/analytics');
  }

  submitFeedback(feedback: UnknownRecord): Promise<unknown> {
    return this.post('/submitFeedback', feedback);
  }

  /** The usable RPC addresses of each chain. Fails without an answer, which does not mean that there are none. */
  async getRpcEndpoints(): Promise<Record<string, string[]>> {
    return readRpcEndpoints(readAnswer(anyRecord(), await this.get('/config/rpc-endpoints')));
  }

  /** The banners to show, most important first. An outage of the server leaves the last ones in place. */
  async getBanners(): Promise<Banner[]> {
    if (isYoung(this.banners)) return this.banners.content;
    try {
      const { banners } = readAnswer(Banners, await this.get('/banners'));
      const content = banners
        .filter((banner) => banner.isActive)
        .sort((a, b) => b.priority - a.priority || timeOf(b) - timeOf(a));
      this.banners = { content, storedAt: Date.now() };
      return content;
    } catch (error) {
      return contentDuringOutage(error, this.banners, []);
    }
  }

  /** The spotlighted token, or null when there is none. */
  async getSpotlightToken(): Promise<Spotlight | null> {
    if (isYoung(this.spotlight)) return this.spotlight.content;
    try {
      const body = await this.get('/spotlight');
      const content = v.is(Spotlight, body) ? body : null;
      this.spotlight = { content, storedAt: Date.now() };
      return content;
    } catch (error) {
      return contentDuringOutage(error, this.spotlight, null);
    }
  }

  clearBannersCache(): void {
    this.banners = undefined;
  }

  clearSpotlightCache(): void {
    this.spotlight = undefined;
  }

  clearContentCache(): void {
    this.clearBannersCache();
    this.clearSpotlightCache();
  }
}

const timeOf = ({ createdAt }: Banner): number => Date.parse(createdAt) || 0;

function isYoung<Content>(held: Held<Content> | undefined): held is Held<Content> {
  return held !== undefined && Date.now() - held.storedAt < CONTENT_LIFETIME;
}

/** A server that is down leaves the last content in place; a refusal or a missing network shows nothing. */
function contentDuringOutage<Content>(
  error: unknown,
  held: Held<Content> | undefined,
  nothing: Content,
): Content {
  if (!(error instanceof NuvraError)) throw error;
  if (error.status < 500) return nothing;
  if (held) return held.content;
  throw error;
}

function readRpcEndpoints(body: UnknownRecord): Record<string, string[]> {
  const payload = body.data ?? body;
  const endpoints: Record<string, string[]> = {};
  if (!isRecord(payload)) return endpoints;
  for (const [chain, list] of Object.entries(payload)) {
    if (!Array.isArray(list)) continue;
    const addresses = list
      .map((item: unknown) => readText(item)?.trim())
      .filter((address): address is string => Boolean(address));
    if (addresses.length > 0) endpoints[chain] = [...new Set(addresses)];
  }
  return endpoints;
}
