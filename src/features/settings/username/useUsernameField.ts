import { useEffect, useEffectEvent, useState } from 'react';
import { isUsernameLongEnough, normalizeUsernameInput } from './usernames';

/** Long enough that nobody is asked about half a name. */
const TYPING_PAUSE_MS = 350;

type CheckUsername = (name: string) => Promise<boolean>;

interface UsernameFieldOptions {
  onTaken?: (name: string) => void;
  /** Somebody's present name, which nobody is asked about. */
  ownName?: string;
  pauseMs?: number;
}

/** The name that somebody types, and whether they can have it. */
export function useUsernameField(
  checkUsername: CheckUsername,
  { onTaken, ownName = '', pauseMs = TYPING_PAUSE_MS }: UsernameFieldOptions = {},
) {
  const [name, setName] = useState(ownName);
  /** Without `isFree`, nobody could say. */
  const [answer, setAnswer] = useState<{ name: string; isFree?: boolean }>();

  const ask = useEffectEvent((asked: string) => checkUsername(asked).catch(() => undefined));
  const tellTaken = useEffectEvent((taken: string) => onTaken?.(taken));
  useEffect(() => {
    if (!isUsernameLongEnough(name) || name === ownName) return;
    let isWanted = true;
    const timer = setTimeout(async () => {
      const isFree = await ask(name);
      // By now another name may stand in the field.
      if (!isWanted) return;
      setAnswer({ name, isFree });
      if (isFree === false) tellTaken(name);
    }, pauseMs);
    return () => {
      isWanted = false;
      clearTimeout(timer);
    };
  }, [name, ownName, pauseMs]);

  const isKnown = answer?.name === name;
  const isValid = isUsernameLongEnough(name) && name !== ownName;
  return {
    name,
    isValid,
    isChecking: isValid && !isKnown,
    isFree: isValid && isKnown && answer.isFree === true,
    isTaken: isValid && isKnown && answer.isFree === false,
    /** It may be free: whoever saves it finds out. */
    isUnchecked: isValid && isKnown && answer.isFree === undefined,
    type: (text: string) => setName(normalizeUsernameInput(text)),
  };
}
