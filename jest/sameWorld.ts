// Every run meets the same people, whose records lack the same fields. `GAPS=1 npm test` takes every optional field from
// the sandbox's records, `GAPS=0` none.
import { namePeopleInTurn } from '@sandbox/testing/samePeople.ts';
import { setShareOfGaps } from '@sandbox/world/gaps.ts';

const { GAPS } = process.env;
if (GAPS) setShareOfGaps(Number(GAPS));
afterAll(namePeopleInTurn());
