import { defineState } from '../../sandbox.ts';

/** The outcome coins whose books the backend cannot serve. The exchange itself still does. */
export const lostBooks = defineState(() => new Set<string>());
