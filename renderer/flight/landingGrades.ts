/** Grades the player's landings. The grades are milder at a higher player level, and with a skilled crew. */
import { deriveLandingGrade as gradeOf } from '../../rules/flight/landingGradeByAircraft.ts';
import { maxCrewSkill } from '../../rules/missions/combinedSkillsOfHiredPilots.ts';
import type { LandingGrade } from '../../rules/records/mission.ts';
import { landingRelaxation } from '../../rules/staff/playerLevelBonuses.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { resolveFlightCrew } from './flightCrew.ts';
import { useUnsavedFlightState } from './unsavedFlightState.ts';

/** Returns the aircraft in the simulator, in the form in which it is stored with a landing. */
export const identifyLandingAircraft = () => {
  const { recognised, flownType } = useUnsavedFlightState.getState();
  const category = recognised?.category || flownType?.category;
  if (!recognised?.matched || !category || category === 'Military' || category === 'Drone') return undefined;
  return { aircraft_id: recognised.aircraft_id, category };
};

const landedAircraft = () => useMissionStore.getState().landingDetection.touchdownAircraft ?? identifyLandingAircraft() ?? null;

export const deriveLandingGrade = (fpm: number, aircraft = landedAircraft()): LandingGrade => {
  const { activeMission: mission } = useMissionStore.getState();
  if (!mission) return 'Firm';
  const { captain, copilot } = resolveFlightCrew(mission, useStaffStore.getState().employees);
  return gradeOf(fpm, mission, aircraft, {
    p09: maxCrewSkill([captain, copilot], 'P09'),
    levelRelaxation: landingRelaxation(usePlayerStore.getState().level),
  });
};

/** The grade of the mission's last touchdown. After a crash, it stays "Crash". */
export const currentLandingGrade = (): LandingGrade =>
  useUnsavedFlightState.getState().landingGrade === 'Crash'
    ? 'Crash'
    : deriveLandingGrade(useMissionStore.getState().landingDetection.touchdownFpm);
