import { missionPassengerCount, PAX_BASED_TYPES } from '../../rules/missions/baseRewardByAircraftCategory.ts';
import { cargoMissionTypes } from '../../rules/missions/passengerAndCargoCapacity.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import { renderCompetitiveScenarioText } from '../contracts/contractStory.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { useMissionAircraftCapabilities } from '../flight/useMissionAircraftCapabilities.ts';
import { useShownMission } from '../flight/useShownMission.ts';
import { localizeMissionCargoLabel } from '../offers/cargoLabels.ts';
import { formatCargoBriefWeight } from '../offers/durationsAndLoads.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t } from '../texts/texts.ts';

interface Load {
  readonly maxPax: number | null;
  readonly cargoCapKg: number | null;
}

/** Returns a sentence about the load and its destination. Returns null when the mission carries neither passengers nor cargo. */
const briefOf = (mission: ActiveMission, { maxPax, cargoCapKg }: Load, place: string): string | null => {
  const { missionType, loadFactor = 0.85 } = mission;
  if (cargoMissionTypes.includes(missionType)) {
    const cargo = localizeMissionCargoLabel(mission.cargoLabel) ?? t('mas_cargo_label');
    return `${cargo} ${formatCargoBriefWeight(cargoCapKg, loadFactor)} - ${place}${t('mas_transport_to')}`;
  }
  if (!PAX_BASED_TYPES.includes(missionType)) return null;
  const who = t(missionType === 'VIP' ? 'mas_vip_pax' : 'mas_general_pax');
  return `${who} ${formatNumber(missionPassengerCount(maxPax, loadFactor))}${t('mas_pax_unit')}${place}${t('mas_transport_to')}`;
};

/** Shows the mission in one sentence. */
export const MissionBrief = () => {
  const mission = useShownMission();
  const depAirport = useUnsavedFlightState((flight) => flight.departure);
  const arrival = useUnsavedFlightState((flight) => flight.arrival);
  const capabilities = useMissionAircraftCapabilities();
  const text = mission.isCompetitive
    ? renderCompetitiveScenarioText({
        templateId: mission.competitiveTemplateId ?? '',
        generationVarsJson: mission.competitiveGenerationVarsJson ?? null,
        missionType: mission.missionType,
        depAirport,
        arrAirport: arrival,
      })
    : arrival && briefOf(mission, capabilities, arrival.municipality || arrival.name);
  if (!text) return null;
  return (
    <p className="brief-row">
      <b>{t('mas_mission_brief')}</b>
      <span className="lines">{text}</span>
    </p>
  );
};
