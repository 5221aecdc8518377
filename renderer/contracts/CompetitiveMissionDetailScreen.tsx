import { useEffect } from 'react';
import type { CompetitiveContract, ContractAirport } from '../../rules/records/competitiveContracts.ts';
import { MISSION_TYPE_STYLE, SolidColourBadge } from '../offers/badges.tsx';
import { AirportSummary } from '../offers/OfferAirport.tsx';
import { dollars, formatNumber } from '../texts/amounts.ts';
import '../offers/offerDetail.css';
import { AirportFacilityButton } from '../airport/AirportDetailsButton.tsx';
import { RouteMap } from '../offers/RouteMap.tsx';
import { fill, t } from '../texts/texts.ts';
import { FactRow } from '../widgets/FactRow.tsx';
import { keepBoardFresh } from './boardRefresh.ts';
import { ClaimContractBar } from './ClaimContractBar.tsx';
import './contractDetail.css';
import { useCurrentMinute } from '../time/useCurrentMinute.ts';
import { RequiredAircraftClassBadge } from './RequiredAircraftClassBadge.tsx';
import { type ContractDetails, useContractDetails } from './useContractDetails.ts';

const End = ({ airport, isArrival }: { readonly airport: ContractAirport; readonly isArrival?: boolean }) => {
  const { icao, name, city: town, country, type, longest_open_runway_ft: runwayFt } = airport;
  const [length, size] = [`${formatNumber(runwayFt)}ft`, type.replace('_airport', '')];
  // The two airports mirror each other.
  const runway = isArrival ? `${size} · ${length}` : `${length} · ${size}`;
  return (
    <AirportSummary icao={icao} name={name} runway={runway} town={town} country={country}>
      {isArrival && <AirportFacilityButton icao={icao} />}
    </AirportSummary>
  );
};

const Requirements = ({ contract }: { readonly contract: CompetitiveContract }) => {
  const { mission_type: missionType, required_pax: pax, required_cargo_kg: cargoKg } = contract;
  return (
    <dl>
      <FactRow name={t('cmp_type')}>
        <SolidColourBadge color={MISSION_TYPE_STYLE[missionType]}>{missionType}</SolidColourBadge>
      </FactRow>
      <FactRow name={t('cmp_required_class')}>
        <RequiredAircraftClassBadge requiredClass={contract.required_class} />
      </FactRow>
      <FactRow name={t('cmp_distance')}>{formatNumber(contract.distance_nm)} NM</FactRow>
      <FactRow name={t('cmp_duration')}>{Math.round(contract.expected_duration_sec / 60)} min</FactRow>
      {pax !== null && <FactRow name={t('cmp_pax')}>{pax}</FactRow>}
      {cargoKg !== null && <FactRow name={t('cmp_cargo')}>{formatNumber(cargoKg)} kg</FactRow>}
    </dl>
  );
};

const EligibleTypes = ({ eligibleTypes }: Pick<ContractDetails, 'eligibleTypes'>) =>
  eligibleTypes.length > 0 && (
    <div className="required-types">
      <h3>{t('mds_required_types')}</h3>
      <p className="types">
        {eligibleTypes.map(({ shortName, isOwned }) => (
          <span key={shortName} className={`badge ${isOwned ? 'here' : 'muted'}`}>
            {shortName}
          </span>
        ))}
      </p>
    </div>
  );

interface DetailProps {
  readonly contract: CompetitiveContract;
  readonly isActive: boolean;
  readonly onBack: () => void;
  /** Called after the player has claimed the contract. */
  readonly onActivate: () => void;
}

/** Shows the details of a contract that all companies compete for. */
const CompetitiveMissionDetailScreen = ({ contract, isActive, onBack, onActivate }: DetailProps) => {
  const details = useContractDetails(contract, useCurrentMinute(isActive));
  const { ends, minutesLeft, relocation, eligibleTypes } = details;
  useEffect(() => (isActive ? keepBoardFresh() : undefined), [isActive]);
  return (
    <section className="offer-detail contract-detail">
      <div className="briefing">
        {/* biome-ignore lint/a11y/noAutofocus: the card that had the focus is hidden now */}
        <button type="button" className="quiet" autoFocus onClick={onBack}>
          ← {t('cmp_back')}
        </button>
        {ends ? <RouteMap dep={ends[0]} arr={ends[1]} /> : <div className="route-map" />}
        <div className="ends">
          <End airport={contract.dep_airport} />
          <p>
            ✈<b>{formatNumber(contract.distance_nm)} NM</b>
          </p>
          <End airport={contract.arr_airport} isArrival />
        </div>
        <div className="columns">
          <div>
            <Requirements contract={contract} />
            <div className="hint">
              <p>{t('cmp_remote_claim_info')}</p>
              <p>
                {relocation
                  ? fill(t('cmp_dep_travel'), {
                      distance: formatNumber(relocation.distanceNm),
                      cost: formatNumber(relocation.cost),
                    })
                  : t('cmp_dep_travel_unknown')}
              </p>
            </div>
          </div>
          <div>
            <dl>
              <FactRow name={t('cmp_reward')}>
                <span className="reward">{dollars(contract.current_base_reward)}</span>
              </FactRow>
              <FactRow name={t('cmp_remaining')}>{minutesLeft === null ? '—' : `${minutesLeft}m`}</FactRow>
            </dl>
            <EligibleTypes eligibleTypes={eligibleTypes} />
          </div>
        </div>
      </div>
      <ClaimContractBar contract={contract} details={details} onActivate={onActivate} />
    </section>
  );
};

export default CompetitiveMissionDetailScreen;
