import { useState } from 'react';
import { type TextKey, t } from '../../texts/texts.ts';

/** What the makers need to find a fault. The player chooses where it lies, and whom to send it. */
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
