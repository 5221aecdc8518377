import { useCallback, useEffect, useRef, useState } from 'react';
import type { EmailRow } from '../../rules/records/mail.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { applyServerAnswer, readAnswerData, settleAndExplainFailure } from '../state/serverAnswers.ts';
import { t } from '../texts/texts.ts';
import { isDeletable, readMilesReward } from './mailRewardsAndDates.ts';

interface FailedClaim {
  readonly id: number;
  readonly reason: string;
}

/** Returns the stored mails, and the functions that open mails, delete them and claim their rewards. */
export const useInbox = () => {
  const miles = usePlayerStore(({ specialCurrency }) => specialCurrency);
  /** Null until the mails have been loaded. */
  const [mails, setMails] = useState<readonly EmailRow[] | null>(null);
  const [selectedId, setSelectedId] = useState<number | null>(null);
  const [isClaiming, setIsClaiming] = useState(false);
  const [failedClaim, setFailedClaim] = useState<FailedClaim | null>(null);
  // Whether a reward is being claimed. This is set at once, because a second click can come before the button is locked.
  const isAsked = useRef(false);

  const load = useCallback(async () => {
    try {
      setMails(await window.emailsAPI.getAll());
    } catch (error) {
      console.error('[inbox] mails could not be read', error);
      setMails((known) => known ?? []);
    }
  }, []);

  useEffect(() => {
    // Asks the server for new mails. If that fails, the stored ones are shown all the same.
    void readAnswerData(window.v1API.rewardMailList()).then(load, () => undefined);
    return window.emailsAPI.onAdded(() => void load());
  }, [load]);
  // If the player's miles have changed, the server might have answered an earlier claim late. So the mails are loaded again.
  // biome-ignore lint/correctness/useExhaustiveDependencies: `miles` only decides when the mails are loaded
  useEffect(() => void load(), [load, miles]);

  const select = async ({ id, is_read }: EmailRow) => {
    setSelectedId(id);
    setFailedClaim(null);
    if (is_read) return;
    await window.emailsAPI.markRead(id);
    setMails((known) => known?.map((mail) => (mail.id === id ? { ...mail, is_read: 1 } : mail)) ?? null);
  };

  const remove = async (unwanted: readonly EmailRow[]) => {
    const deleted = new Set<number>();
    const drop = async ({ id }: EmailRow) => {
      await window.emailsAPI.delete(id);
      deleted.add(id);
    };
    // All mails are deleted at the same time, which is faster than one after the other.
    const outcomes = await Promise.allSettled(unwanted.filter(isDeletable).map(drop));
    // All deleted mails are removed from the list in one step. Otherwise the list would be drawn again for each of them.
    setMails((known) => known?.filter(({ id }) => !deleted.has(id)) ?? null);
    for (const outcome of outcomes) if (outcome.status === 'rejected') console.error('[inbox] mail not deleted', outcome.reason);
  };

  const claim = async (mail: EmailRow) => {
    const { id, server_reward_mail_id, claimed_at } = mail;
    if (!server_reward_mail_id || readMilesReward(mail) === 0 || claimed_at || isAsked.current) return;
    isAsked.current = true;
    setIsClaiming(true);
    setFailedClaim(null);
    const reason = await settleAndExplainFailure(window.v1API.rewardMailClaim(server_reward_mail_id), applyServerAnswer, () =>
      t('email_reward_failed'),
    );
    if (reason === null) await load();
    else setFailedClaim({ id, reason });
    isAsked.current = false;
    setIsClaiming(false);
  };

  return {
    mails,
    selected: mails?.find(({ id }) => id === selectedId),
    isClaiming,
    failedClaim,
    select,
    remove,
    claim,
  };
};
