import { useRef } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AiMissionRow } from '../../../rules/records/autonomousMissions.ts';
import type { HiredEmployee } from '../../../rules/records/staff.ts';
import { FALLBACK_CHARACTER_IMAGE, smallCharImgSrc } from '../../looks/staffLook.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { dollars } from '../../texts/amounts.ts';
import { hoursAndMinutes } from '../../texts/durations.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { t } from '../../texts/texts.ts';
import { useLayer } from '../../widgets/layers.ts';
import './crewFlightPopup.css';
import { clearAiSelection, useSelectedCrewFlight } from './selectedCrewFlight.ts';

interface Seat {
  readonly rank: 'CAPT' | 'FO';
  /** Undefined when the pilot has left the company. */
  readonly pilot: HiredEmployee | undefined;
}

/** Shows the captain and the copilot, with pictures if at least one of them has a picture. */
export const FlightCrew = ({ flight }: { readonly flight: Pick<AiMissionRow, 'pilot_hired_id' | 'copilot_hired_id'> }) => {
  const employees = useStaffStore((staff) => staff.employees);
  const seats = (
    [
      ['CAPT', flight.pilot_hired_id],
      ['FO', flight.copilot_hired_id],
    ] as const
  ).flatMap(([rank, hiredId]): Seat[] => {
    const pilot = employees.find(({ hired_id }) => hired_id === hiredId);
    return pilot || rank === 'CAPT' ? [{ rank, pilot }] : [];
  });
  const names = seats.map(({ rank, pilot }) => `${rank} ${pilot ? getEmpName(pilot) : 'AI'}`);
  if (!seats.some(({ pilot }) => pilot?.image_file)) return <p>{names.join(', ')}</p>;
  return (
    <div className="crew-pictures">
      {seats.map(({ rank, pilot }, index) => (
        <figure key={rank}>
          {pilot && <img src={smallCharImgSrc(pilot) ?? FALLBACK_CHARACTER_IMAGE} alt="" />}
          <figcaption>{names[index]}</figcaption>
        </figure>
      ))}
    </div>
  );
};

/** Shows the details of the hired crew's flight that the player has chosen, until the flight ends. */
export const CrewFlightPopup = () => {
  const { flightId } = useSelectedCrewFlight();
  const flight = usePlayerStore(({ aiActiveMissions }) =>
    aiActiveMissions.find(({ id, status }) => id === flightId && status === 'ACTIVE'),
  );
  const aircraft = usePlayerStore((player) => player.aircraft.find(({ id }) => id === flight?.aircraft_own_id));
  const popup = useRef<HTMLElement>(null);
  useLayer(popup, clearAiSelection, flight !== undefined);
  if (!flight) return null;
  return (
    <section ref={popup} className="crew-flight panel" aria-label={aircraft?.name}>
      <p className="hint">
        <b>{aircraft?.short_name || aircraft?.name || flight.aircraft_id}</b>
      </p>
      <FlightCrew flight={flight} />
      <h2>
        {msfsAirportCode(flight.from_icao)} → {msfsAirportCode(flight.to_icao)}
      </h2>
      <p className="crew-reward">{dollars(flight.reward)}</p>
      <p>
        {t('mas_ai_remaining')}
        {hoursAndMinutes((flight.total_sec - flight.elapsed_sec) / 60)}
      </p>
      <button type="button" className="quiet" onClick={clearAiSelection}>
        {t('mas_ai_close')}
      </button>
    </section>
  );
};
