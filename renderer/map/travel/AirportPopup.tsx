import { useEffect, useRef } from 'react';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import type { AirportWithRunways } from '../../../rules/records/airports.ts';
import { AirportFacilityButton } from '../../airport/AirportDetailsButton.tsx';
import { AP_TYPE_BG, AP_TYPE_COLOR, AP_TYPE_LABEL } from '../../looks/airportLook.ts';
import { countryName } from '../../looks/countryFlagsAndNames.ts';
import { isTravelLocked, useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirports } from '../../state/referenceData.ts';
import { dollars, formatNumber } from '../../texts/amounts.ts';
import { t } from '../../texts/texts.ts';
import { CloseButton } from '../../widgets/CloseButton.tsx';
import { BesideMapPoint } from '../BesideMapPoint.tsx';
import { closeAirportPopup, useMapPopups } from '../mapPopups.ts';
import { ContractCannotStartWarning } from './ContractCannotStartWarning.tsx';
import { formatAircraftName } from './formatAircraftName.ts';
import { TravelQuestion } from './TravelQuestion.tsx';
import './travel.css';
import { useTravelQuote } from './useTravelQuote.ts';

const gap = { right: 14, left: 14 };

const Facts = ({ airport }: { readonly airport: AirportWithRunways }) => {
  const { icao, name, type, municipality, iso_country, runways } = airport;
  const isHub = usePlayerStore(({ hubIcaos }) => hubIcaos.includes(icao));
  return (
    <>
      <header>
        <h2>{msfsAirportCode(icao)}</h2>
        <span className="badge" style={{ color: AP_TYPE_COLOR[type], background: AP_TYPE_BG[type] }}>
          {AP_TYPE_LABEL[type]}
        </span>
        {isHub && <span className="badge hub">Hub</span>}
        <AirportFacilityButton key={icao} icao={icao} />
      </header>
      <p>
        <b>{name}</b>
        <small>{[municipality, countryName(iso_country)].filter(Boolean).join(', ')}</small>
      </p>
      {runways.length > 0 && (
        <ul>
          {runways.map(({ le_ident, he_ident, length_ft, surface }, rank) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: two runways of an airport can have the same data
            <li key={rank}>
              <b>{le_ident && [le_ident, he_ident].filter(Boolean).join('/')}</b>
              <span>{length_ft ? `${formatNumber(length_ft)} ft` : ''}</span>
              <small>{surface}</small>
            </li>
          ))}
        </ul>
      )}
    </>
  );
};

const Offer = ({ airport }: { readonly airport: AirportWithRunways }) => {
  const { distanceNm, companion, aircraft, cost, isAffordable } = useTravelQuote(airport);
  return (
    <>
      {companion && (
        <div className="travel-modes">
          {([false, true] as const).map((isWithAircraft) => (
            <button
              key={String(isWithAircraft)}
              type="button"
              aria-pressed={isWithAircraft === (aircraft !== null)}
              onClick={() => useMapPopups.setState({ isWithAircraft })}
            >
              {t(isWithAircraft ? 'map_move_with_ac' : 'map_move_solo')}
            </button>
          ))}
        </div>
      )}
      {aircraft && <p className="hint">✈️ {formatAircraftName(aircraft)}</p>}
      <ContractCannotStartWarning icao={airport.icao} companion={aircraft} />
      {distanceNm > 0 && (
        <dl>
          <dt>{t('map_move_cost')}</dt>
          <dd className={isAffordable ? '' : 'error'}>{dollars(cost)}</dd>
        </dl>
      )}
      <button
        type="button"
        className="primary"
        disabled={!isAffordable}
        onClick={() => useMapPopups.setState({ isConfirming: true })}
      >
        {t(isAffordable ? 'map_move_btn' : 'map_move_no_balance')}
      </button>
    </>
  );
};

const Travel = ({ airport }: { readonly airport: AirportWithRunways }) => {
  const { isHere, distanceNm } = useTravelQuote(airport);
  const isLocked = useMissionStore(isTravelLocked);
  return (
    <footer>
      <dl>
        <dt>{t('map_popup_from')}</dt>
        <dd>{formatNumber(distanceNm)} nm</dd>
      </dl>
      {isHere && <p className="here">{t('cp_hub_cur_loc')}</p>}
      {!isHere && isLocked && distanceNm > 0 && <p className="hint">{t('map_move_disabled')}</p>}
      {!isHere && !isLocked && <Offer airport={airport} />}
    </footer>
  );
};

/** Shows what is known of an airport, and what it costs to travel there. */
export const AirportPopup = () => {
  const { airport: shown, isConfirming } = useMapPopups();
  const airport = useAirports((airports) => airports[shown?.icao ?? '']);
  const card = useRef<HTMLElement>(null);
  const isShown = shown !== null && airport !== undefined && !isConfirming;
  // The popup takes the focus when it opens, so that the Tab key leads to its buttons. When it closes, the focus returns to where
  // it was.
  useEffect(() => {
    if (!isShown) return;
    const before = document.activeElement;
    card.current?.focus({ preventScroll: true });
    return () => {
      if (document.activeElement === document.body && before instanceof HTMLElement) before.focus({ preventScroll: true });
    };
  }, [isShown]);
  if (!shown || !airport) return null;
  if (isConfirming) return <TravelQuestion airport={airport} />;
  return (
    <BesideMapPoint at={shown.at} gap={gap}>
      <section ref={card} tabIndex={-1} className="panel airport-popup" aria-label={airport.name}>
        <CloseButton aria-label={t('map_ai_close')} onClick={closeAirportPopup} />
        <Facts airport={airport} />
        <Travel airport={airport} />
      </section>
    </BesideMapPoint>
  );
};
