import { create } from 'zustand';
import { Dialog } from '../shell/Dialog.tsx';
import { t } from '../texts/texts.ts';

const useNotice = create<{ readonly text: string | null }>(() => ({ text: null }));

/** Why something couldn't be bought or sold. Its lines are kept. */
export const showNotice = (text: string): void => useNotice.setState({ text });
const closeNotice = (): void => useNotice.setState({ text: null });

/** Stands once on each screen that trades. */
export const Notice = () => {
  const { text } = useNotice();
  if (text === null) return null;
  return (
    <Dialog label={text} onDismiss={closeNotice}>
      <p className="lines" role="alert">
        {text}
      </p>
      <footer>
        <button type="button" className="primary" onClick={closeNotice}>
          {t('mkt_alert_ok')}
        </button>
      </footer>
    </Dialog>
  );
};
