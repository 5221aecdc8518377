import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { isPaidPerPassenger } from '../../rules/autonomous/crewMissionPayReceipt.ts';
import { getAiSearchFerry } from '../../rules/autonomous/missionSearchAndFerryToStart.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { FALLBACK_CHARACTER_IMAGE, smallCharImgSrc } from '../looks/staffLook.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { hoursAndMinutes } from '../texts/durations.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { fill, type TextKey, t } from '../texts/texts.ts';
import { Dialog } from '../widgets/Dialog.tsx';
import { FactRow } from '../widgets/FactRow.tsx';
import { findPilotsOfFlight, receiptLines } from './crewFlightReceiptLines.ts';
import { type CrewFlightReceipt, dismissCrewFlightReceipt } from './crewFlightReceipts.ts';
import { FoundItems } from './FoundItems.tsx';
import { signedDollars } from './moneyRows.ts';

const Pilot = ({ pilot, seat, xp }: { pilot: HiredEmployee; seat: TextKey; xp: number | undefined }) => (
  <li>
    <img src={smallCharImgSrc(pilot) ?? FALLBACK_CHARACTER_IMAGE} alt="" />
    <span>
      {getEmpName(pilot)} <small>{t(seat)}</small>
    </span>
    {Boolean(xp) && <em>{fill(t('mas_ai_xp_gained'), { xp: formatNumber(xp ?? 0) })}</em>}
  </li>
);

const Money = ({ receipt }: { readonly receipt: CrewFlightReceipt }) => {
  const { employees } = useStaffStore();
  const { aircraft, level: playerLevel } = usePlayerStore();
  const own = aircraft.find(({ id }) => id === receipt.aircraft_own_id);
  const paid = receiptLines(receipt, { employees, aircraft: own, playerLevel });
  if (!paid) return <output className="hint">{t('mas_ai_receipt_unavailable')}</output>;
  return (
    <section className="pay-lines">
      <dl>
        {paid.rows.map(({ label, value, kind }) => (
          <FactRow key={label} name={label} className={kind}>
            {value}
          </FactRow>
        ))}
      </dl>
      <p className="sum">
        {t('mas_ai_final')} <output>{signedDollars(paid.total)}</output>
      </p>
    </section>
  );
};

const Flight = ({ receipt }: { readonly receipt: CrewFlightReceipt }) => {
  const { aircraft_own_id, aircraft_id, distance_nm, cruise_speed_kts, load_factor } = receipt;
  const aircraft = usePlayerStore(({ aircraft: fleet }) => fleet.find(({ id }) => id === aircraft_own_id));
  const registration = aircraft?.registration ? ` (${aircraft.registration})` : '';
  const about = [
    (aircraft?.short_name || aircraft_id) + registration,
    `${formatNumber(Math.round(distance_nm))} NM`,
    hoursAndMinutes(Math.round((distance_nm / cruise_speed_kts) * 60)),
  ];
  return (
    <p className="hint">
      {about.join(' · ')}
      {load_factor !== null && (
        <>
          <br />
          {t(isPaidPerPassenger(receipt) ? 'mas_ai_summary_pax' : 'mas_ai_summary_cargo')} · {Math.round(load_factor * 100)}%
        </>
      )}
    </p>
  );
};

/** Shows what the flight of a hired crew has earned. */
export const CrewFlightReceiptDialog = ({ receipt }: { readonly receipt: CrewFlightReceipt }) => {
  const { employees } = useStaffStore();
  const own = usePlayerStore(({ aircraft }) => aircraft.find(({ id }) => id === receipt.aircraft_own_id));
  // The crew doesn't fly on if its aircraft is worn out, needs maintenance or returns to the hub, or if the player holds it back.
  const fliesOn = own && (own.ai_status === 'IDLE' || own.ai_status === 'ON_MISSION_AI' || getAiSearchFerry(own) !== null);
  const { from_icao, to_icao, xpGained, copilotXpGained, droppedDefs = [] } = receipt;
  const { captain, copilot } = findPilotsOfFlight(receipt, employees);
  return (
    <Dialog label={t('mas_ai_title')} className="completion crew-receipt">
      <header>
        <h2>{t('mas_ai_title')}</h2>
        <span>
          {msfsAirportCode(from_icao)} → {msfsAirportCode(to_icao)}
        </span>
      </header>
      <Flight receipt={receipt} />
      <Money receipt={receipt} />
      {captain && (
        <ul className="crew">
          <Pilot pilot={captain} seat="evlog_role_captain" xp={xpGained} />
          {copilot && <Pilot pilot={copilot} seat="evlog_role_copilot" xp={copilotXpGained} />}
        </ul>
      )}
      {droppedDefs.length > 0 && <FoundItems items={droppedDefs} />}
      <footer>
        <span className="hint">{fliesOn && t('mas_ai_auto_next')}</span>
        <button type="button" className="primary" onClick={() => dismissCrewFlightReceipt(receipt)}>
          {t('mas_confirm')}
        </button>
      </footer>
    </Dialog>
  );
};
