import { useEffect } from 'react';
import { create } from 'zustand';
import { t } from '../texts/texts.ts';
import { Message } from '../widgets/Message.tsx';

interface NoticeState {
  /** Null while no screen could show it. */
  readonly screen: symbol | null;
  readonly text: string | null;
}

const useNotice = create<NoticeState>(() => ({ screen: null, text: null }));

/** Why something couldn't be bought or sold. Its lines are kept. Who has left the screen isn't told. */
export const showNotice = (text: string): void => useNotice.setState(({ screen }) => (screen ? { text } : {}));

/** False after a `reason` why not, which the player reads. Of a missing answer he has read already. */
export const isDoneOrTold = (reason: string | null): boolean => {
  if (reason) showNotice(reason);
  return reason === null;
};

const closeNotice = (): void => useNotice.setState({ text: null });

/** Stands once on each screen that trades. */
export const Notice = () => {
  const { text } = useNotice();
  useEffect(() => {
    const screen = Symbol('screen');
    useNotice.setState({ screen, text: null });
    return () => useNotice.setState((notice) => (notice.screen === screen ? { screen: null, text: null } : {}));
  }, []);
  if (text === null) return null;
  return <Message text={text} button={t('mkt_alert_ok')} onClose={closeNotice} />;
};
