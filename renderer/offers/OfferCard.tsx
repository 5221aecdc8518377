import type { CSSProperties } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { getEligibleShortNames } from '../../rules/missions/aircraftChoiceForOffer.ts';
import { missionPassengerCount } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { buildVisitedSet, isUnvisited } from '../../rules/missions/forbiddenRoutesAndVisitedAirports.ts';
import { CATEGORY_ORDER } from '../../rules/missions/missionAirportsByAircraftClass.ts';
import { cargoMissionTypes, passengerMissionTypes } from '../../rules/missions/passengerAndCargoCapacity.ts';
import type { MissionOffer } from '../../rules/records/mission.ts';
import { AP_TYPE_COLOR, AP_TYPE_LABEL } from '../looks/airportLook.ts';
import { countryName } from '../looks/countryFlagsAndNames.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { showOffer } from '../state/missionTab.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAircraftTypes } from '../state/referenceData.ts';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import { FlightCatBadge, MISSION_TYPE_STYLE, MissionClassBadge, RunwayBadges, SolidColourBadge, TintedBadge } from './badges.tsx';
import type { OfferRowWithTimeLeft } from './boardRows.ts';
import { localizeMissionCargoLabel } from './cargoLabels.ts';
import { calcMissionTime, formatCargoLoad, formatDuration, formatRemaining } from './durationsAndLoads.ts';
import { FlightCompassArrow } from './FlightCompassArrow.tsx';
import { useAircraftTypesReadyHere } from './useAircraftTypesReadyHere.ts';

/** Returns the kind of load and how full the aircraft is, such as "PAX 5/8". */
const loadText = ({ missionType, maxPax, cargoCapKg, loadFactor = 0.85 }: MissionOffer): string => {
  if (passengerMissionTypes.includes(missionType) && maxPax) {
    return `${missionType} ${missionPassengerCount(maxPax, loadFactor)}/${maxPax}`;
  }
  return cargoMissionTypes.includes(missionType) ? `${missionType} ${formatCargoLoad(cargoCapKg, loadFactor)}` : missionType;
};

const urgency = (seconds: number): string => (seconds <= 600 ? 'last-minutes' : seconds <= 1800 ? 'soon' : '');

const Destination = ({ arr }: Pick<OfferRowWithTimeLeft, 'arr'>) => {
  const isHub = usePlayerStore(({ hubIcaos }) => hubIcaos.includes(arr.icao));
  const isNew = usePlayerStore(({ visitedAirports }) => isUnvisited(buildVisitedSet(visitedAirports), arr.icao));
  return (
    <span className="destination">
      <span>
        <strong className={isHub ? 'hub' : ''}>{msfsAirportCode(arr.icao)}</strong>
        <small>{countryName(arr.iso_country)}</small>
        <FlightCatBadge icao={arr.icao} />
        {isNew && <span className="badge new">{t('common_new_badge')}</span>}
      </span>
      <span className="name">{arr.name}</span>
      <span>
        <TintedBadge color={AP_TYPE_COLOR[arr.type]}>{AP_TYPE_LABEL[arr.type]}</TintedBadge>
        <RunwayBadges runway={arr.runways[0]} />
        {isHub && <span className="badge hub">★ HUB</span>}
      </span>
    </span>
  );
};

interface Props {
  readonly row: OfferRowWithTimeLeft;
  /** The card's index in the list. It delays the card's animation, so that the cards appear one after the other. */
  readonly place: number;
}

export const OfferCard = ({ row, place }: Props) => {
  const { offer, arr, distNm, bearing, remainSec } = row;
  const { resolvedCategory: missionClass, missionType, cruiseSpeedKts, isHubReturn = false, listedReward } = offer;
  const madeForType = offer.assignedAircraft?.aircraft_id ?? '';
  const isLocked = usePlayerStore(({ pilotRatingIndex }) => CATEGORY_ORDER.indexOf(missionClass) > pilotRatingIndex);
  const isFlown = useMissionStore(({ activeMission }) => activeMission?.id === offer.id);
  const flyableTypes = useAircraftTypesReadyHere();
  const catalogue = useAircraftTypes();
  const [first] = getEligibleShortNames(distNm, missionClass, missionType, catalogue, flyableTypes);
  const madeFor = flyableTypes.has(madeForType) && catalogue.find(({ aircraft_id }) => aircraft_id === madeForType);
  // If the player can fly the aircraft type for which the offer's load and pay were computed, the card names that type.
  const aircraft = (madeFor ? madeFor.short_name : null) ?? first;
  const cargo = localizeMissionCargoLabel(offer.cargoLabel);
  const states = { 'hub-return': isHubReturn, faded: isLocked || !aircraft, flown: isFlown };
  return (
    <button
      type="button"
      className={['offer', ...Object.entries(states).flatMap(([name, holds]) => (holds ? name : []))].join(' ')}
      style={{ '--place': place } as CSSProperties}
      aria-disabled={isLocked}
      title={isLocked ? fill(t('mls_rating_locked_hint'), { cat: missionClass }) : undefined}
      onClick={() => isLocked || showOffer(offer.id)}
    >
      {isHubReturn ? (
        <span className="compass">
          ★<small>HUB</small>
        </span>
      ) : (
        <FlightCompassArrow bearing={bearing} />
      )}
      <Destination arr={arr} />
      <span className="job">
        <span>
          <MissionClassBadge missionClass={missionClass} />
          {aircraft ?? t('mls_no_aircraft_card')}
        </span>
        <span>
          <SolidColourBadge color={MISSION_TYPE_STYLE[missionType]}>{loadText(offer)}</SolidColourBadge>
          {cargo && <span className="badge muted">{cargo}</span>}
        </span>
        <small>
          {formatNumber(distNm)} NM · {formatDuration(calcMissionTime(distNm, missionClass, cruiseSpeedKts))}
        </small>
      </span>
      <span className="pay">
        {isFlown && <small>{t('mls_in_progress')}</small>}
        <strong>{dollars(listedReward)}</strong>
        <small className={`time-left ${urgency(remainSec)}`}>⏱ {formatRemaining(remainSec)}</small>
      </span>
    </button>
  );
};
