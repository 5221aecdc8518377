/** Counts the mails that the player hasn't read yet. */
import { create } from 'zustand';
import { combineCleanups } from '../combineCleanups.ts';
import { onEventWithinPage } from '../state/eventsWithinPage.ts';
import { readAnswerData } from '../state/serverAnswers.ts';

export const useUnreadMail = create<{ readonly count: number }>(() => ({ count: 0 }));

/** To be called whenever mails might have changed, and when the mailbox closes. */
export const refreshUnreadCount = async (): Promise<void> => {
  // If the count can't be read, the old count stays until the next mail comes.
  const count = await window.emailsAPI.getUnreadCount().catch(() => null);
  if (count !== null) useUnreadMail.setState({ count });
};

/** Keeps the count up to date. Mails come from the main process and from the page itself. */
export const keepUnreadCountFresh = (): (() => void) => {
  const refresh = () => void refreshUnreadCount();
  return combineCleanups([
    window.emailsAPI.onAdded(refresh),
    onEventWithinPage('wl:email-added', refresh),
    window.globalEventsAPI.onConnectionState(({ reconnected }) => {
      // While the connection was broken, the server may have sent mails, or announced a shutdown. The answer names both.
      if (reconnected) readAnswerData(window.v1API.rewardMailList()).catch(() => undefined);
    }),
  ]);
};
