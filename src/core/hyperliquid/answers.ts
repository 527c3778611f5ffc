/** Reads what the exchange sends: its library hands answers and messages on as they come. */
import * as v from 'valibot';
import { parseNumeric } from '@/core/records';

/** The exchange writes figures as texts, so that none of their digits gets lost. */
export const FigureText = v.pipe(
  v.string(),
  v.check((text) => parseNumeric(text) !== undefined),
);

/** A listener to a channel. A message that can't be read changes nothing. */
export const reading =
  <Message>(schema: v.GenericSchema<unknown, Message>, handle: (message: Message) => void) =>
  (message: unknown): void => {
    const read = v.safeParse(schema, message);
    if (read.success) handle(read.output);
  };
