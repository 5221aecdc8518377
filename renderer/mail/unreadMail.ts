/** How many mails the player has not read yet. */
import { create } from 'zustand';
import { endAll } from '../endAll.ts';
import { hear } from '../state/windowEvents.ts';

export const useUnreadMail = create<{ readonly count: number }>(() => ({ count: 0 }));

/** After whatever may have changed the mailbox, its closing included. */
export const refreshUnreadCount = async (): Promise<void> => {
  // Unanswered, the count stays as it is until the next mail.
  const count = await window.emailsAPI.getUnreadCount().catch(() => null);
  if (count !== null) useUnreadMail.setState({ count });
};

/** Mails come from the main process and from the page itself. */
export const followMailbox = (): (() => void) => {
  const refresh = () => void refreshUnreadCount();
  return endAll([window.emailsAPI.onAdded(refresh), hear('wl:email-added', refresh)]);
};
