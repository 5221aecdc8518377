import { useEffect, useMemo, useState } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { FlightLogRow } from '../../rules/records/ledger.ts';
import { toTintStyle } from '../looks/tintStyle.ts';
import { loadAircraftCatalogue, useAircraftTypes } from '../state/referenceData.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { FlightMapDialog } from './FlightMapDialog.tsx';
import { describeLanding, fmtDate, formatEarned, formatFlightDuration, getDayNight } from './flightTexts.ts';
import { ProfileCardDetailsButton } from './ProfileCardDetailsButton.tsx';
import './logbook.css';

const SHOWN_CLOSED = 3;
const PAGE_SIZE = 20;

const Landing = ({ flight }: { readonly flight: FlightLogRow }) => {
  const { label, color } = describeLanding(flight);
  return (
    <>
      <b className="grade" style={toTintStyle(color)}>
        {label}
      </b>
      {flight.landed_fpm !== null && ` ${Math.round(flight.landed_fpm)} fpm`}
    </>
  );
};

const Flight = ({ flight, aircraft }: { readonly flight: FlightLogRow; readonly aircraft: string }) => {
  const { created_at, dep, arr, dep_lon, flight_time_min, distance_nm, is_check_ride, net_earned } = flight;
  return (
    <tr>
      <td>{fmtDate(created_at)}</td>
      <td>{getDayNight(created_at, dep_lon || 0) === 'D' ? '☀️' : '🌙'}</td>
      <td>
        {msfsAirportCode(dep)}→{msfsAirportCode(arr)}
      </td>
      <td>{aircraft || '—'}</td>
      <td>{flight_time_min > 0 ? formatFlightDuration(flight_time_min) : '—'}</td>
      <td>{distance_nm > 0 ? `${formatNumber(Math.round(distance_nm))}nm` : '—'}</td>
      <td>
        <Landing flight={flight} />
      </td>
      <td className={(net_earned ?? 0) < 0 ? 'error' : ''}>
        {is_check_ride ? <b className="ride">C.RIDE</b> : formatEarned(net_earned)}
      </td>
    </tr>
  );
};

const Table = ({ flights }: { readonly flights: readonly FlightLogRow[] }) => {
  const types = useAircraftTypes();
  const shortNames = useMemo(() => new Map(types.map((type) => [type.aircraft_id, type.short_name])), [types]);
  return (
    <table>
      <thead>
        <tr>
          <th>{t('log_col_date')}</th>
          <th>DN</th>
          <th>{t('log_col_route')}</th>
          <th>{t('log_col_aircraft')}</th>
          <th>{t('log_col_time')}</th>
          <th>{t('log_col_distance')}</th>
          <th>{t('log_col_landing')}</th>
          <th>{t('log_col_earnings')}</th>
        </tr>
      </thead>
      <tbody>
        {flights.map((flight) => (
          <Flight key={flight.id} flight={flight} aircraft={shortNames.get(flight.aircraft_id) || flight.aircraft_id} />
        ))}
      </tbody>
    </table>
  );
};

const noFlights: readonly FlightLogRow[] = [];

/** Returns all flights, the newest first. They are read once, when the screen opens. */
const useFlights = () => {
  const [flights, setFlights] = useState<readonly FlightLogRow[] | null>(null);
  useEffect(() => {
    void loadAircraftCatalogue();
    window.flightLogAPI.getLogs(-1).then(setFlights, (error) => {
      console.warn('[profile] no flight log:', error);
      setFlights(noFlights);
    });
  }, []);
  return { flights: flights ?? noFlights, isRead: flights !== null };
};

export const LogbookCard = () => {
  const { flights, isRead } = useFlights();
  const missions = useMemo(() => flights.filter(({ is_check_ride }) => !is_check_ride), [flights]);
  /** How many pages of flights are shown. 0 means that the card is folded, and lists only the newest flights. */
  const [pages, setPages] = useState(0);
  const [isMapOpen, setIsMapOpen] = useState(false);
  const shown = flights.slice(0, pages * PAGE_SIZE || SHOWN_CLOSED);
  return (
    <>
      <section className="panel logbook-card">
        <header>
          <h2>📋 Flight Logbook</h2>
          {missions.length > 0 && (
            <button type="button" className="quiet" onClick={() => setIsMapOpen(true)}>
              {t('log_view_map')}
            </button>
          )}
          {flights.length > 0 && (
            <ProfileCardDetailsButton of="Flight Logbook" isOpen={pages > 0} onClick={() => setPages(pages > 0 ? 0 : 1)}>
              {t(pages > 0 ? 'common_collapse' : 'common_expand_detail')}
            </ProfileCardDetailsButton>
          )}
        </header>
        {isRead && flights.length === 0 && <p>{t('log_no_records')}</p>}
        {flights.length > 0 && (
          <div className="rows">
            <Table flights={shown} />
            {pages > 0 && shown.length < flights.length && (
              <button type="button" className="quiet more" onClick={() => setPages(pages + 1)}>
                {t('log_load_more')} ({shown.length}/{flights.length})
              </button>
            )}
          </div>
        )}
      </section>
      {isMapOpen && <FlightMapDialog flights={missions} onClose={() => setIsMapOpen(false)} />}
    </>
  );
};
