import { tellAnswers } from './answers';
import { limitAnswers } from './timeLimit';

// Browsers have the rest.
globalThis.fetch = limitAnswers(tellAnswers(globalThis.fetch.bind(globalThis)));
