import type { Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import { backend, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';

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
