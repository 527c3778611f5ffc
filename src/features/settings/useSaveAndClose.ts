import { useEffect, useRef, useState } from 'react';
import { noteOwner } from '@/core/session/owner';
import { showErrorToast } from '@/ui/feedback/showToast';
import { haptics } from '@/ui/haptics';

/**
 * For a form that closes once it is saved. A refused one stays, with the error; whoever has left it meanwhile is told
 * where they are.
 */
export function useSaveAndClose(onClose: () => void) {
  const [isSaving, setSaving] = useState(false);
  const [error, setError] = useState<string | null>(null);
  const isHere = useRef(true);
  useEffect(() => {
    isHere.current = true;
    return () => {
      isHere.current = false;
    };
  }, []);

  async function saveAndClose(save: () => Promise<boolean>, failure: string): Promise<void> {
    const owner = noteOwner();
    setSaving(true);
    setError(null);
    const isSaved = await save().catch(() => false);
    setSaving(false);
    if (!isHere.current) {
      if (!isSaved && owner.isCurrent()) showErrorToast(failure);
    } else if (isSaved) {
      haptics.success();
      onClose();
    } else {
      setError(failure);
    }
  }
  return { isSaving, error, setError, saveAndClose };
}
