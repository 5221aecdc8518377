import { useEffect, useState } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { pilotLicenceRatings } from '../../rules/records/staff.ts';
import { countryName } from '../looks/countryFlagsAndNames.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { getLang } from '../texts/language.ts';
import { RATING_NAMES } from '../texts/licenceRatingNames.ts';
import { fill, t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { ErrorBoundary } from '../widgets/ErrorBoundary.tsx';
import { CrewFlightReceiptDialog } from './CrewFlightReceiptDialog.tsx';
import { type CompleteInfo, useFlightResult } from './completedFlightResult.ts';
import './flightResultDialog.css';
import { dismissCrewFlightReceipt, loadAndExpireReceipts, useReceipts } from './crewFlightReceipts.ts';
import { EarnedMiles, FlightPayDetails } from './FlightPayDetails.tsx';
import { FlightResult } from './FlightResult.tsx';
import { FoundItems } from './FoundItems.tsx';

/**
 * Shows the rating that the player has gained. The name comes from `RATING_NAMES` and not from the aircraft category, because the
 * two highest ratings share the category "Airliner".
 */
const NewRating = ({ index, miles }: { readonly index: number; readonly miles: number }) => (
  <section className="new-rating">
    <span className="sign" aria-hidden>
      ✈️
    </span>
    <h3>{t('mas_checkride_acquired')}</h3>
    <strong>{RATING_NAMES[index]?.[getLang()] ?? pilotLicenceRatings[index]}</strong>
    <p>{t('mas_checkride_acquired_sub')}</p>
    {miles > 0 && (
      <p className="miles-gained">
        <EarnedMiles amount={miles} />
      </p>
    )}
  </section>
);

const Discovery = ({ flight, settlement }: CompleteInfo) => {
  const xp = settlement?.discovery_xp ?? 0;
  if (xp <= 0 || !flight.arrival?.name) return null;
  const { name, iso_country } = flight.arrival;
  return (
    <p className="discovery">
      <span aria-hidden>🧭</span>
      <span>
        <small>{countryName(iso_country)}</small>
        {name}
        {t('mas_modal_disc_sfx')}
      </span>
      <b>{fill(t('mas_modal_disc_xp'), { xp })}</b>
    </p>
  );
};

const Result = ({ info, onConfirm }: { readonly info: CompleteInfo; readonly onConfirm: () => void }) => {
  const { flight, settlement, droppedDefs, acquiredRatingIndex, specialCurrencyGained } = info;
  const { departure, arrival } = flight.mission;
  return (
    <Dialog label={t('mas_modal_title')} className="wide completion">
      <header>
        <h2>🎉 {t('mas_modal_title')}</h2>
        <span>
          {msfsAirportCode(departure)} → {msfsAirportCode(arrival)}
        </span>
      </header>
      <div className="halves">
        <div>
          <FlightResult {...info} />
          <Discovery {...info} />
          {settlement && droppedDefs.length > 0 && <FoundItems items={droppedDefs} />}
          {settlement && droppedDefs.length === 0 && <p className="hint">{t('mas_modal_no_drop')}</p>}
        </div>
        {acquiredRatingIndex !== null && <NewRating index={acquiredRatingIndex} miles={specialCurrencyGained} />}
        {settlement && <FlightPayDetails info={{ ...info, settlement }} />}
      </div>
      {settlement?.smuggling_busted && <p className="error">{t('mas_smuggling')}</p>}
      <footer>
        <span className="hint">📍 {msfsAirportCode(arrival)}</span>
        <button type="button" className="primary" onClick={onConfirm}>
          {t('mas_confirm')}
        </button>
      </footer>
    </Dialog>
  );
};

interface Props {
  /** Called when the player has closed the result. Opens the home screen. */
  readonly onComplete: () => void;
}

/** Shows the result of the player's flight, and the receipts of flights that hired crews have ended, one at a time. */
export const FlightResultDialog = ({ onComplete }: Props) => {
  const { result } = useFlightResult();
  const info = result === 'COMING' ? null : result;
  const [receipt] = useReceipts(({ queue }) => queue);
  const [revealed, setRevealed] = useState<CompleteInfo | null>(null);
  useEffect(loadAndExpireReceipts, []);
  // A result waits until all receipts are closed, because a receipt would hide how the result's money counts up. A result that is
  // already open stays open behind later receipts.
  if (info !== revealed && !(info && receipt)) setRevealed(info);
  const close = () => {
    useMissionStore.getState().closeMission();
    onComplete();
  };
  return (
    <>
      {info && info === revealed && (
        <ErrorBoundary name="flight-result" as="dialog" onLeave={close}>
          <Result info={info} onConfirm={close} />
        </ErrorBoundary>
      )}
      {receipt && (
        <ErrorBoundary key={receipt.id} name="crew-receipt" as="dialog" onLeave={() => dismissCrewFlightReceipt(receipt)}>
          <CrewFlightReceiptDialog receipt={receipt} />
        </ErrorBoundary>
      )}
    </>
  );
};
