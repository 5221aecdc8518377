import { RATING_EFFECTIVE_CATEGORY } from '../../rules/fleet/categoryForMissionsAndPilotRatings.ts';
import type { HiredEmployee } from '../../rules/records/staff.ts';
import { findPilotInSeat } from '../../rules/staff/aircraftAndCrewAvailability.ts';
import { GRADE_COLOR, tierStars } from '../looks/employeeGradeColours.ts';
import type { OwnedAircraft } from '../state/ownedAircraft.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { getEmpName } from '../texts/staffAndItemNames.ts';
import { t } from '../texts/texts.ts';

const Pilot = ({ seat, pilot }: { readonly seat: string; readonly pilot: HiredEmployee }) => {
  const { grade, current_level, enhancement_tier, current_rating } = pilot;
  return (
    <span className="crew-line">
      <small>{seat}</small> {getEmpName(pilot)} <b style={{ color: GRADE_COLOR[grade] }}>{grade}</b> Lv.{current_level}{' '}
      {tierStars(enhancement_tier)} {current_rating}
    </span>
  );
};

const Player = () => {
  const { playerName, level, pilotRatingIndex } = usePlayerStore();
  return (
    <span className="crew-line">
      {playerName} <b>ME</b> Lv.{level} {RATING_EFFECTIVE_CATEGORY[pilotRatingIndex] ?? 'Single'}
    </span>
  );
};

interface Props {
  readonly aircraft: OwnedAircraft;
  readonly employees: readonly HiredEmployee[];
  readonly isPlayers: boolean;
}

/** Shows who flies the aircraft, and who is missing. */
export const CrewLine = ({ aircraft, employees, isPlayers }: Props) => {
  const captain = isPlayers ? undefined : findPilotInSeat(employees, aircraft.id, 'CAPTAIN');
  const copilot = findPilotInSeat(employees, aircraft.id, 'COPILOT');
  const hasCaptain = isPlayers || captain !== undefined;
  const isIncomplete = aircraft.crew_required === 2 && !copilot;
  return (
    <p className="crew">
      {isPlayers && <Player />}
      {captain && <Pilot seat="CAPT" pilot={captain} />}
      {copilot && <Pilot seat="FO" pilot={copilot} />}
      {isIncomplete && <span className="missing">⚠ {t(hasCaptain ? 'hgr_fo_missing' : 'hgr_capt_fo_missing')}</span>}
    </p>
  );
};
