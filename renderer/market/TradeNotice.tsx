import { useEffect } from 'react';
import { create } from 'zustand';
import { tellPlayerWishOutcome } from '../state/wishOutcomes.ts';
import { t } from '../texts/texts.ts';
import { MessageDialog } from '../widgets/MessageDialog.tsx';

interface NoticeState {
  /** The screen that would show a notice. Null when no such screen is open. */
  readonly screen: symbol | null;
  readonly text: string | null;
}

const useNotice = create<NoticeState>(() => ({ screen: null, text: null }));

/** Tells the player why something couldn't be bought or sold, even if the player has left the screen. */
export const showTradeNotice = (text: string): void => {
  if (useNotice.getState().screen) useNotice.setState({ text });
  else tellPlayerWishOutcome(text);
};

/**
 * Returns true when `reason` is null, which means success. Otherwise shows the reason, unless it is empty because the player
 * knows it already.
 */
export const showNoticeIfTradeFailed = (reason: string | null): boolean => {
  if (reason) showTradeNotice(reason);
  return reason === null;
};

const closeNotice = (): void => useNotice.setState({ text: null });

/** Shows the text of `showTradeNotice`. Every screen where the player buys or sells contains one `<TradeNotice />`. */
export const TradeNotice = () => {
  const { text } = useNotice();
  useEffect(() => {
    const screen = Symbol('screen');
    useNotice.setState({ screen, text: null });
    return () => useNotice.setState((notice) => (notice.screen === screen ? { screen: null, text: null } : {}));
  }, []);
  if (text === null) return null;
  return <MessageDialog text={`⚠ ${text}`} button={t('mkt_alert_ok')} onClose={closeNotice} />;
};
