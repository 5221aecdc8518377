import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { calcBearing, distanceNm } from '../../rules/flight/greatCircle.ts';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import { countryName } from '../looks/countryFlagsAndNames.ts';
import { showOffer } from '../state/missionTab.ts';
import { useAirport } from '../state/referenceData.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { SolidColourBadge } from './badges.tsx';
import { calcMissionTime, formatDuration } from './durationsAndLoads.ts';
import { FlightCompassArrow } from './FlightCompassArrow.tsx';
import { checkRideOffer } from './offerForCheckRide.ts';

const Place = ({ icao }: { readonly icao: string }) => {
  const airport = useAirport(icao);
  return (
    <span className="destination">
      <strong>{msfsAirportCode(icao)}</strong>
      <span className="name">{airport?.name ?? t('mls_loading')}</span>
      <small>{[airport?.municipality, countryName(airport?.iso_country)].filter(Boolean).join(', ')}</small>
    </span>
  );
};

/**
 * Shows the check ride that the player has paid for. Unlike the offers, it is shown at every airport, whatever the filters are.
 */
export const CheckRideCard = ({ checkRide }: { readonly checkRide: CheckRideStatus }) => {
  const offer = checkRideOffer(checkRide);
  const { departure, arrival, aircraftCategory } = offer;
  const [dep, arr] = [useAirport(departure), useAirport(arrival)];
  const distNm = dep && arr ? Math.round(distanceNm(dep, arr)) : null;
  return (
    <button type="button" className="offer check-ride" onClick={() => showOffer(offer.id)}>
      <FlightCompassArrow bearing={dep && arr ? calcBearing(dep, arr) : null} />
      <Place icao={departure} />
      <Place icao={arrival} />
      <span className="pay">
        <SolidColourBadge color="#e74c3c">CHECK RIDE</SolidColourBadge>
        <strong>
          {checkRide.mission.ratingName.toUpperCase()}
          <br />
          RATING
        </strong>
        <small>
          {distNm === null ? '—' : `${formatNumber(distNm)} NM · ${formatDuration(calcMissionTime(distNm, aircraftCategory))}`}
        </small>
      </span>
    </button>
  );
};
