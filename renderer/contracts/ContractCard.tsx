import type { CSSProperties } from 'react';
import { msfsAirportCode } from '../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { calculateAircraftTravelCost } from '../../rules/fleet/ferry.ts';
import { AIRPORT_TYPE_COLOR, AIRPORT_TYPE_LABEL } from '../../rules/missions/competitiveContractBoard.ts';
import type { CompetitiveContract, ContractAirport } from '../../rules/records/competitiveContracts.ts';
import type { ServerMs } from '../../rules/times.ts';
import { MISSION_TYPE_STYLE, SolidColourBadge, TintedBadge } from '../offers/badges.tsx';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';
import { useAircraftAssignedToPlayer } from './aircraftForContracts.ts';
import { claimantText } from './claimantText.ts';
import { expectedFlightTimeText, remainingText } from './contractTimes.ts';
import { RequiredAircraftClassBadge } from './RequiredAircraftClassBadge.tsx';

const AirportBlock = ({ airport, way }: { readonly airport: ContractAirport; readonly way?: string | undefined }) => {
  const { icao, name, city, country, type, longest_open_runway_ft: runwayFt } = airport;
  return (
    <span className="destination">
      <span>
        <strong>{msfsAirportCode(icao)}</strong>
        {way && <small>({way})</small>}
      </span>
      <span className="name" title={name}>
        {name}
      </span>
      <span>
        <small>
          {city} / {country}
        </small>
      </span>
      <span>
        <TintedBadge color={AIRPORT_TYPE_COLOR[type]}>{AIRPORT_TYPE_LABEL[type]}</TintedBadge>
        <small>{formatNumber(runwayFt)}ft</small>
      </span>
    </span>
  );
};

const Load = ({ required_pax: pax, required_cargo_kg: cargoKg }: CompetitiveContract) => (
  <>
    {pax !== null && (
      <span>
        {t('cmp_pax')} {pax}
      </span>
    )}
    {cargoKg !== null && (
      <span>
        {t('cmp_cargo')} {formatNumber(cargoKg)} kg
      </span>
    )}
  </>
);

interface Props {
  readonly contract: CompetitiveContract;
  readonly now: ServerMs;
  /** The distance from the player to the departure airport. Undefined until it is known. */
  readonly distanceNm: number | undefined;
  /** The card's position in the list. The cards appear one after the other, in this order. */
  readonly place: number;
  readonly onSelect: (contractId: string) => void;
}

export const ContractCard = ({ contract, now, distanceNm, place, onSelect }: Props) => {
  const { status, mission_type: missionType } = contract;
  const category = useAircraftAssignedToPlayer()?.category;
  const isOpen = status === 'AVAILABLE';
  const way =
    distanceNm !== undefined &&
    [
      `${formatNumber(Math.round(distanceNm))}NM`,
      ...(category ? [dollars(calculateAircraftTravelCost(distanceNm, category))] : []),
    ].join(', ');
  return (
    <button
      type="button"
      className={`offer contract${isOpen ? '' : ' faded'}`}
      style={{ '--place': place } as CSSProperties}
      disabled={!isOpen}
      onClick={() => onSelect(contract.contract_id)}
    >
      <AirportBlock airport={contract.dep_airport} way={way || undefined} />
      <span className="arrow" aria-hidden>
        →
      </span>
      <AirportBlock airport={contract.arr_airport} />
      <span className="job">
        <span>
          <RequiredAircraftClassBadge requiredClass={contract.required_class} />
          <SolidColourBadge color={MISSION_TYPE_STYLE[missionType]}>{missionType}</SolidColourBadge>
        </span>
        <span>
          <Load {...contract} />
        </span>
        <small>
          {formatNumber(contract.distance_nm)} NM · {expectedFlightTimeText(contract.expected_duration_sec)}
        </small>
      </span>
      <span className="pay">
        <strong>{dollars(contract.current_base_reward)}</strong>
        {isOpen ? (
          <small>⏱ {remainingText(contract.expires_at, now)}</small>
        ) : (
          <>
            <b>{t('cmp_unavailable')}</b>
            <small>{claimantText(contract)}</small>
          </>
        )}
      </span>
    </button>
  );
};
