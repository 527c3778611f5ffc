/**
 * Gives the phone's engine what browsers have and the app relies on. It loads before everything else, as some
 * libraries look for these things only once.
 */
import './crypto';
import { tellAnswers } from './answers';
import { PluralRules } from './PluralRules';
import { failLikeBrowsers } from './phoneFetch';
import { closeWhileConnecting } from './phoneSocket';
import { limitAnswers } from './timeLimit';
import { Utf8Decoder } from './Utf8Decoder';

globalThis.TextDecoder ??= Utf8Decoder;
if (!Intl.PluralRules) Object.assign(Intl, { PluralRules });
globalThis.fetch = limitAnswers(tellAnswers(failLikeBrowsers(globalThis.fetch)));
globalThis.WebSocket = closeWhileConnecting(globalThis.WebSocket);
