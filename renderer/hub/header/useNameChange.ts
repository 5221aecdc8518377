import { useCallback, useEffect, useRef, useState } from 'react';
import type { NameChangeTarget } from '../../../rules/nameChange.ts';
import type { TextKey } from '../../texts/texts.ts';
import { applyNameChange, pendingNameChange, showNewName } from './nameChange.ts';

interface Wish {
  readonly target: NameChangeTarget;
  readonly draft: string;
  /** A request is on its way. */
  readonly busy: boolean;
  /** It is known whether an earlier change is still without an answer. */
  readonly checked: boolean;
  /** There is one: only that can be sent, once more. */
  readonly recover: boolean;
  readonly error: TextKey | null;
}

/** The steps of a paid change of name. One that was sent before the program ended is found again. */
export const useNameChange = (opened: NameChangeTarget, onClose: () => void) => {
  const [wish, setWish] = useState<Wish>({
    ...{ target: opened, draft: '', error: null },
    ...{ busy: false, checked: false, recover: false },
  });
  const inFlight = useRef(false);
  const change = useCallback((changed: Partial<Wish>) => setWish((known) => ({ ...known, ...changed })), []);

  const loadPending = useCallback(async (): Promise<void> => {
    change({ checked: false, error: null });
    try {
      const pending = pendingNameChange(await window.v1API.pendingRequests());
      change({ checked: true, ...(pending && { target: pending.target, draft: pending.name, recover: true }) });
    } catch (error) {
      console.error('[rename] earlier requests are not known', error);
      change({ error: 'rename_failed' });
    }
  }, [change]);
  useEffect(() => void loadPending(), [loadPending]);

  const send = async (): Promise<void> => {
    if (!wish.checked || inFlight.current) return;
    inFlight.current = true;
    change({ busy: true, error: null });
    const result = await applyNameChange(window.v1API, { target: wish.target, name: wish.draft.trim() }, showNewName);
    if (result.ok) return onClose();
    if (result.code === 'NAME_CHANGE_PENDING') {
      await loadPending();
      change({ error: 'rename_retry_notice' });
    } else if (result.retryable) {
      change({ recover: true, error: 'rename_retry_notice' });
    } else {
      const isPoor = result.code === 'NAME_CHANGE_INSUFFICIENT_BALANCE';
      change({ recover: false, error: isPoor ? 'rename_insufficient' : 'rename_failed' });
    }
    inFlight.current = false;
    change({ busy: false });
  };

  return {
    wish,
    loadPending,
    send,
    write: (draft: string) => change({ draft, error: null }),
    /** Its answer must find the dialog open. */
    close: () => {
      if (!inFlight.current) onClose();
    },
  };
};
