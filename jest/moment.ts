import { beginAtSameMoment } from '@sandbox/testing/moment.ts';

beginAtSameMoment();
