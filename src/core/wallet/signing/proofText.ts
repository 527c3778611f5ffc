import { utf8ToBytes } from '@noble/hashes/utils.js';
import { Review } from './review';

/**
 * For a text by which somebody proves that a wallet is theirs. Whoever writes it may choose the words. But no bytes of a
 * Solana transaction may stand for letters in it, nor those of the hash that the owner of a contract wallet signs.
 */
export const reviewProofText = <Message>() =>
  new Review<Message>('proof of ownership', (message) => {
    if (typeof message !== 'string') return ['bytes instead of a text'];
    const mayBeHash = utf8ToBytes(message).length === 32 && !/^[\da-f-]*$/i.test(message);
    return [
      [...message].some((character) => character < ' ' && !'\n\r\t'.includes(character)) &&
        'control characters',
      mayBeHash && 'a text as long as a hash',
    ];
  });
