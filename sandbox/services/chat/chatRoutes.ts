/*
 * Gives chat routes one way to fail and one way to find their room. Handlers throw a Refusal, and
 * the error handler set here turns it into JSON with the status of the refusal. The socket uses
 * the same conversion for messages that it rejects, so both report the same codes.
 */
import type { Context, Hono } from 'hono';
import { HTTPException } from 'hono/http-exception';
import { backend, Refusal } from '../../api.ts';
import type { Sandbox } from '../../sandbox.ts';
import { callerOf } from '../../world/people/people.ts';
import type { Viewer } from './messageViews.ts';
import { findRoom, mayRead, type Room } from './rooms.ts';

/** Routes of the chat server. It says what is wrong in a text, with its code beside it. */
export function chatRoutes(sandbox: Sandbox, define: (routes: Hono) => void): void {
  backend(sandbox, (routes) => {
    routes.onError((error) => {
      if (error instanceof HTTPException) return error.getResponse();
      // Only refusals become chat answers; any other error is thrown on, so that a bug does not
      // look like a refusal.
      if (!(error instanceof Refusal)) throw error;
      return Response.json(refusalOf(error), { status: error.status });
    });
    define(routes);
  });
}

/**
 * Object() turns a missing error into an empty object, so reading its code cannot throw; the code
 * is then the text "undefined".
 */
export const refusalOf = ({ message, body }: Refusal) => ({
  success: false,
  error: message,
  code: String(Object(body.error).code),
});

export const viewerOf = (sandbox: Sandbox, c: Context): Viewer => ({
  person: callerOf(sandbox, c),
  origin: new URL(c.req.url).origin,
});

/** The room that the path names, for those who may read it. */
export function needRoom(sandbox: Sandbox, c: Context, kinds: readonly Room['kind'][]): Room {
  const room = findRoom(sandbox, c.req.param('roomId') ?? '');
  // A room of a kind that the route does not serve gets the same 404 as one that does not exist.
  if (!room || !kinds.includes(room.kind)) throw new Refusal(404, 'not_found', 'There is no such room.');
  const person = callerOf(sandbox, c);
  if (mayRead(sandbox, room, person)) return room;
  // Somebody known gets 403, as signing in again would not help; somebody unknown gets 401, as it
  // might.
  throw person
    ? new Refusal(403, 'no_access', 'This room is not open to you.')
    : new Refusal(401, 'unauthenticated', 'Sign in to read this room.');
}
