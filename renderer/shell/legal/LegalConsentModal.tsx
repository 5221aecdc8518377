import { useEffect, useRef, useState } from 'react';
import { t } from '../../texts/texts.ts';
import { Dialog } from '../../widgets/Dialog.tsx';
import { EULA_TEXT } from './eula.ts';
import { PRIVACY_TEXT } from './privacy.ts';

interface Props {
  readonly onAgree: () => void;
  readonly onCancel: () => void;
}

const documents = [
  ['legal_tab_eula', EULA_TEXT],
  ['legal_tab_privacy', PRIVACY_TEXT],
] as const;

/** Asks the player to agree to the terms. Only the two buttons close this dialog, not the Escape key. */
export const LegalConsentModal = ({ onAgree, onCancel }: Props) => {
  const [shown, setShown] = useState<string>(EULA_TEXT);
  const [isAgreed, setIsAgreed] = useState(false);
  const panel = useRef<HTMLPreElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: another document must be shown from its top
  useEffect(() => {
    panel.current?.scrollTo(0, 0);
  }, [shown]);
  return (
    <Dialog key="consent" label={t('legal_title')} className="wide">
      <h2>{t('legal_title')}</h2>
      <div role="tablist" className="tabs">
        {documents.map(([key, text]) => (
          <button key={key} type="button" role="tab" aria-selected={shown === text} onClick={() => setShown(text)}>
            {t(key)}
          </button>
        ))}
      </div>
      {/* biome-ignore lint/a11y/noNoninteractiveTabindex: the text needs the focus, so that the keyboard can scroll it */}
      <pre ref={panel} className="document" tabIndex={0} lang="en">
        {shown}
      </pre>
      <label className="check">
        <input type="checkbox" checked={isAgreed} onChange={({ target }) => setIsAgreed(target.checked)} />
        {t('legal_agree_label')}
      </label>
      <footer>
        <button type="button" className="quiet" onClick={onCancel}>
          {t('legal_cancel')}
        </button>
        <button type="button" className="primary" disabled={!isAgreed} onClick={onAgree}>
          {t('legal_agree_continue')}
        </button>
      </footer>
    </Dialog>
  );
};
