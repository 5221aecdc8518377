import { useCallback, useEffect, useRef, useState } from 'react';
import type { NameChangeTarget } from '../../rules/playerAndCompanyNameChange.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { isWishOpen, useOpenRequests } from '../state/openRequests.ts';
import { settle } from '../state/settle.ts';
import type { TextKey } from '../texts/texts.ts';
import { type NameChangeReply, pendingNameChange, showNewName } from './playerOrCompanyRenaming.ts';

interface Wish {
  readonly target: NameChangeTarget;
  readonly draft: string;
  /** Whether a request is under way. */
  readonly busy: boolean;
  /** Whether the page has looked for an earlier name change that is still unanswered. Until then, no new name can be sent. */
  readonly checked: boolean;
  /** Whether an earlier name change is still unanswered. If so, the dialog can only send that change again. */
  readonly recover: boolean;
  readonly error: TextKey | null;
}

/** The texts for the server's refusals, by their codes. */
const refusalTexts: Readonly<Record<string, TextKey>> = {
  NAME_CHANGE_INSUFFICIENT_BALANCE: 'rename_insufficient',
  NAME_TAKEN: 'ss_err_pilot_duplicate',
};

/**
 * Holds the state of the dialog for a paid name change. If an earlier change is still unanswered, even from before a restart, the
 * dialog shows that change.
 */
export const usePlayerOrCompanyRenaming = (opened: NameChangeTarget, onClose: () => void) => {
  const [wish, setWish] = useState<Wish>({
    target: opened,
    draft: '',
    error: null,
    busy: false,
    checked: false,
    recover: false,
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
    const showPending = async ({ code }: V1Failure) => {
      // If an earlier name change is still open, the dialog shows that one first.
      if (code === 'NAME_CHANGE_PENDING') await loadPending();
      change({ recover: true, error: 'rename_retry_notice' });
    };
    await settle<NameChangeReply, void>(window.v1API.accountRename({ target: wish.target, name: wish.draft.trim() }), {
      done: (renamed) => {
        showNewName(renamed);
        onClose();
      },
      refused: async (refusal) => {
        if (refusal.code === 'NAME_CHANGE_PENDING') return showPending(refusal);
        change({ recover: false, error: refusalTexts[readRefusalCode(refusal)] ?? 'rename_failed' });
      },
      unanswered: showPending,
    });
    inFlight.current = false;
    change({ busy: false });
  };

  // Closes the dialog as soon as the earlier name change is no longer open. Comparing the names wouldn't do, because the page
  // might already show the new name.
  const isOpen = useOpenRequests((open) => isWishOpen(open, 'POST /v1/account/rename'));
  const wasOpen = useRef(false);
  useEffect(() => {
    if (wish.recover && !wish.busy && wasOpen.current && !isOpen) onClose();
    wasOpen.current = isOpen;
  }, [wish.recover, wish.busy, isOpen, onClose]);

  return {
    wish,
    loadPending,
    send,
    write: (draft: string) => change({ draft, error: null }),
    /** While a request is under way the dialog stays open, to show the answer. */
    close: () => {
      if (!inFlight.current) onClose();
    },
  };
};
