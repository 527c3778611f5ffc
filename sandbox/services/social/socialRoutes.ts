import type { Context, Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import { backend, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { requireCaller } from '../../world/people/people.ts';
import type { Viewer } from '../../world/social/posts.ts';

/** Routes of the social backend. It says what is wrong in a plain text, where the others send a record. */
export function socialRoutes(sandbox: Sandbox, define: (routes: Hono) => void): void {
  backend(sandbox, (routes) => {
    routes.onError((error) => {
      if (error instanceof HTTPException) return error.getResponse();
      if (!(error instanceof Refusal)) throw error;
      return Response.json({ success: false, error: error.message }, { status: error.status });
    });
    define(routes);
  });
}

/** The route for a path of the client; a parameter such as ":id" was encoded with it. */
export const routeOf = (path: string): string => `/v1${path.replaceAll('%3A', ':')}`;

/** Who looks. Public reads are open to everybody, but a token that comes along must be good. */
export const viewerOf = (sandbox: Sandbox, c: Context): Viewer => ({
  person: c.req.header('authorization') ? requireCaller(sandbox, c) : undefined,
  origin: new URL(c.req.url).origin,
});

/** The same for what only people with an account may do. */
export const ownViewerOf = (sandbox: Sandbox, c: Context) => ({
  ...viewerOf(sandbox, c),
  person: requireCaller(sandbox, c),
});

export const done = (c: Context, data?: unknown) =>
  c.json({ success: true, ...(data !== undefined && { data }) });
