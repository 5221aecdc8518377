/** How many mails the player has not read yet. */
import { create } from 'zustand';

export const useUnreadMail = create<{ readonly count: number }>(() => ({ count: 0 }));

/** After whatever may have changed the mailbox, its closing included. */
export const refreshUnreadCount = async (): Promise<void> => {
  useUnreadMail.setState({ count: await window.emailsAPI.getUnreadCount() });
};
