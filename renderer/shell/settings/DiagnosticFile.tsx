import { useState } from 'react';
import { type TextKey, t } from '../../texts/texts.ts';

/** Shows a button that saves a diagnostic file. The player chooses the folder, and decides whom to send the file to. */
export const DiagnosticFile = () => {
  const [isBusy, setIsBusy] = useState(false);
  const [outcome, setOutcome] = useState<TextKey | null>(null);
  const save = async () => {
    setIsBusy(true);
    setOutcome(null);
    const { ok, canceled } = await window.diagnosticsAPI.exportFile().catch(() => ({ ok: false, canceled: false }));
    if (!canceled) setOutcome(ok ? 'diagnostic_export_success' : 'diagnostic_export_error');
    setIsBusy(false);
  };
  return (
    <section>
      <button type="button" className="quiet" disabled={isBusy} onClick={() => void save()}>
        {t('diagnostic_export')}
      </button>
      {outcome && (
        <p role="status" className={outcome === 'diagnostic_export_error' ? 'error' : 'success'}>
          {t(outcome)}
        </p>
      )}
    </section>
  );
};
