import { type ReactNode, useState } from 'react';
import { getCheckRideEligibleShortNames } from '../../rules/fleet/checkRide.ts';
import type { MissionAircraftClass, MissionOffer } from '../../rules/records/mission.ts';
import { useAircraftTypes } from '../state/referenceData.ts';
import { formatNumber } from '../texts/amounts.ts';
import { type TextKey, t } from '../texts/texts.ts';
import { FactRow } from '../widgets/FactRow.tsx';
import { MISSION_TYPE_STYLE, MissionClassBadge, SolidColourBadge } from './badges.tsx';
import { localizeMissionCargoLabel } from './cargoLabels.ts';
import type { OfferDetails, RouteAirports } from './computeOfferDetails.ts';
import { formatCargoBriefWeight, formatDuration } from './durationsAndLoads.ts';
import type { SimulatorAircraftFit } from './useSimulatorAircraftFit.ts';

/** Returns one line that says what is carried, and where to. */
const contentOf = (offer: MissionOffer, { arr }: RouteAirports, { isForPassengers, needs }: OfferDetails): string => {
  const { missionType, cargoCapKg, loadFactor = 0.85 } = offer;
  const town = `${arr.municipality || arr.name}${t('mds_transport_to')}`;
  if (isForPassengers) {
    const who = t(missionType === 'VIP' ? 'mds_vip_pax' : 'mds_general_pax');
    return `${who} ${formatNumber(needs.requiredPax)}${t('mds_pax_unit')}${town}`;
  }
  const cargo = localizeMissionCargoLabel(offer.cargoLabel) ?? t('mas_cargo_label');
  return `${cargo} ${formatCargoBriefWeight(cargoCapKg, loadFactor)} - ${town}`;
};

const Types = ({ names }: { readonly names: readonly string[] }) => (
  <span className="types">
    {names.map((name) => (
      <span key={name} className="badge muted">
        {name}
      </span>
    ))}
  </span>
);

const classTexts: Readonly<Record<MissionAircraftClass, TextKey>> = {
  Single: 'mds_cr_cat_single',
  Multi: 'mds_cr_cat_multi',
  Jet: 'mds_cr_cat_jet',
  Airliner: 'mds_cr_cat_airliner',
};

/** Shows the aircraft types for a check ride. They are folded away at first, since there may be dozens. */
const ExamTypes = ({ offer, missionClass }: { readonly offer: MissionOffer; readonly missionClass: MissionAircraftClass }) => {
  const [isOpen, setIsOpen] = useState(false);
  const catalogue = useAircraftTypes();
  return (
    <>
      <button type="button" className="fold" aria-expanded={isOpen} onClick={() => setIsOpen(!isOpen)}>
        {t(classTexts[missionClass])} {isOpen ? '▲' : '▼'}
      </button>
      {isOpen && <Types names={getCheckRideEligibleShortNames(catalogue, missionClass, offer.checkRideRatingIndex ?? 0)} />}
    </>
  );
};

/** Shows the company's aircraft types that can fly the offer, or else the types that the company could buy for it. */
const Eligible = ({ offer, details }: { readonly offer: MissionOffer; readonly details: OfferDetails }) => {
  const { eligibleTypes, requiredTypes, missionClass } = details;
  if (offer.isCheckRide) return <ExamTypes offer={offer} missionClass={missionClass} />;
  if (eligibleTypes.length === 0) {
    return (
      <>
        <span className="error">{t('mds_no_aircraft')}</span>
        {requiredTypes.length > 0 && (
          <>
            <small>{t('mds_required_types')}</small>
            <Types names={requiredTypes} />
          </>
        )}
      </>
    );
  }
  return (
    <span className="types">
      {eligibleTypes.map(({ shortName, isHere }) => (
        <span key={shortName} className={`badge ${isHere ? 'here' : 'muted'}`}>
          {shortName}
        </span>
      ))}
    </span>
  );
};

interface Props {
  readonly offer: MissionOffer;
  readonly route: RouteAirports;
  readonly details: OfferDetails;
  readonly loaded: SimulatorAircraftFit;
}

export const OfferFacts = ({ offer, route, details, loaded }: Props) => {
  const { missionType } = offer;
  const cargo = localizeMissionCargoLabel(offer.cargoLabel);
  const facts: readonly (readonly [label: string, value: ReactNode])[] = [
    ...(missionType === 'Training' ? [] : [[t('mds_mission_content'), contentOf(offer, route, details)] as const]),
    [t('mds_distance'), `${formatNumber(details.distNm)} NM`],
    [t('mds_est_time'), formatDuration(details.minutes)],
    [t('mds_aircraft'), <MissionClassBadge key="class" missionClass={details.missionClass} />],
    [
      t('mds_type'),
      <SolidColourBadge key="type" color={MISSION_TYPE_STYLE[missionType]}>
        {missionType}
      </SolidColourBadge>,
    ],
    ...(cargo ? [[t('mds_cargo_item'), `📦 ${cargo}`] as const] : []),
    [t('mds_eligible'), <Eligible key="eligible" offer={offer} details={details} />],
    [
      t('mds_current_ac'),
      <span key="current" className={loaded.text === null ? 'quiet-warning' : ''}>
        {loaded.text ?? t('mds_current_ac_disconnected')}
        {loaded.isFit !== null && (loaded.isFit ? ' ✅' : ' ❌')}
      </span>,
    ],
  ];
  return (
    <dl className="offer-facts">
      {facts.map(([label, value]) => (
        <FactRow key={label} name={label}>
          {value}
        </FactRow>
      ))}
    </dl>
  );
};
