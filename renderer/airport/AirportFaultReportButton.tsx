import { useState } from 'react';
import { createPortal } from 'react-dom';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { V1Failure } from '../../rules/records/server/callResult.ts';
import { settle } from '../state/settle.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import './airportFaultReport.css';

const REASONS = {
  AIRPORT_NOT_FOUND: 'airport_report_reason_not_found',
  NO_RUNWAY: 'airport_report_reason_no_runway',
  NO_APPROACH: 'airport_report_reason_no_approach',
} as const satisfies Readonly<Record<string, TextKey>>;
type Reason = keyof typeof REASONS;

interface Props {
  /** The airports' codes in the game's data, which might differ from the codes that the player reads. */
  readonly departureIcao: string;
  readonly arrivalIcao: string;
}

const ReportDialog = ({ departureIcao, arrivalIcao, onClose }: Props & { readonly onClose: () => void }) => {
  const [icao, setIcao] = useState(arrivalIcao);
  const [reason, setReason] = useState<Reason>('AIRPORT_NOT_FOUND');
  const [isSubmitting, setIsSubmitting] = useState(false);
  const [code, setCode] = useState<string | null>(null);

  const submit = async () => {
    setIsSubmitting(true);
    setCode(null);
    const explain = ({ code }: V1Failure) => {
      setCode(code);
      setIsSubmitting(false);
    };
    await settle(window.v1API.airportReport(icao, reason), { done: onClose, refused: explain, unanswered: explain });
  };
  const ends = [
    ['airport_report_dep', departureIcao],
    ['airport_report_dest', arrivalIcao],
  ] as const;
  return (
    <Dialog label={t('airport_report_title')} className="airport-report" onDismiss={isSubmitting ? undefined : onClose}>
      <h2>{t('airport_report_title')}</h2>
      <fieldset>
        <legend>{t('airport_report_airport_label')}</legend>
        {ends.map(([role, end]) => (
          <button key={role} type="button" aria-pressed={end === icao} onClick={() => setIcao(end)}>
            {t(role)} <b>{msfsAirportCode(end)}</b>
          </button>
        ))}
      </fieldset>
      <div className="reasons">
        {(Object.keys(REASONS) as Reason[]).map((one) => (
          <label key={one}>
            <input type="radio" name="airport-report-reason" checked={one === reason} onChange={() => setReason(one)} />
            {t(REASONS[one])}
          </label>
        ))}
      </div>
      {code && (
        <p className="error" role="alert">
          {fill(t('airport_report_failed'), { code })}
        </p>
      )}
      <footer>
        <button type="button" className="quiet" disabled={isSubmitting} onClick={onClose}>
          {t('common_cancel')}
        </button>
        <button type="button" className="primary" disabled={isSubmitting} onClick={submit}>
          {t(isSubmitting ? 'airport_report_submitting' : 'airport_report_confirm')}
        </button>
      </footer>
    </Dialog>
  );
};

/** Lets the player report an airport that is missing in the simulator, or has no runway or approach there. */
export const AirportReportButton = (ends: Props) => {
  const [isOpen, setIsOpen] = useState(false);
  return (
    <>
      <button type="button" className="report-airport" onClick={() => setIsOpen(true)}>
        {t('airport_report_button')}
      </button>
      {isOpen && createPortal(<ReportDialog {...ends} onClose={() => setIsOpen(false)} />, document.body)}
    </>
  );
};
