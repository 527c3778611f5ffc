// Every run meets the same people, whose records lack the same fields and are worded alike.
import { resolve } from 'node:path';
import { namePeopleInTurn } from '@sandbox/testing/samePeople.ts';
import { setShareOfForms } from '@sandbox/world/forms.ts';

// The sandbox's own tests compare its answers as they come, without the app's readers.
if (expect.getState().testPath?.startsWith(resolve('sandbox'))) setShareOfForms(0);
afterAll(namePeopleInTurn());
