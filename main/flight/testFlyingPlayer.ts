/**
 * For tests: a simulated player who flies missions between Incheon and Gimpo with the same calls as the page. Each step continues
 * the mission in the save.
 */
import { expect, vi } from 'vitest';
import { incheonToGimpoProposal } from '../../gameServer/testFlightRequests.ts';
import { exampleTelemetry as sample } from '../../rules/flight/testTelemetry.ts';
import type { ActiveMission, MissionPhase } from '../../rules/records/mission.ts';
import type { StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import type { UserStatusRow } from '../../rules/records/player.ts';
import type { startTestBackend } from '../simulator/testBackend.ts';
import type { TestProgram } from '../sync/testProgram.ts';

type Backend = Pick<Awaited<ReturnType<typeof startTestBackend>>, 'say'>;

const places = { RKSI: { latitude: 37.46, longitude: 126.44 }, RKSS: { latitude: 37.56, longitude: 126.79 } };

const parse = <Stored>(text: string | null | undefined): Stored | null => JSON.parse(text || 'null');

interface StoredFlight {
  readonly mission: ActiveMission;
  readonly phase: MissionPhase;
  readonly progress: StoredMissionProgress;
}

export const createFlyingPlayer = (game: TestProgram, backend: Backend) => {
  const { v1API, gameStateAPI } = game;
  const readUser = (): UserStatusRow => {
    const user = gameStateAPI.loadSync()?.user;
    if (!user) throw new Error('NO_GAME');
    return user;
  };
  const readFlight = (): StoredFlight | null => {
    const { active_mission_json, active_mission_phase: phase, active_mission_progress_json } = readUser();
    const mission = parse<ActiveMission>(active_mission_json);
    return mission && { mission, phase, progress: parse<StoredMissionProgress>(active_mission_progress_json) ?? {} };
  };
  const save = ({ mission, phase, progress }: StoredFlight) =>
    gameStateAPI.saveActiveMission(JSON.stringify(mission), phase, JSON.stringify(progress));

  /** Makes the server sign an offer, and returns the offer's mission, which can then be passed to `accept`. */
  const signOffer = async (aircraftId = 1): Promise<ActiveMission & { readonly token: string }> => {
    const departure = readUser().current_airport_icao ?? '';
    const arrival = departure === 'RKSI' ? 'RKSS' : 'RKSI';
    const signed = await v1API.missionSignOffers(departure, aircraftId, [{ ...incheonToGimpoProposal, arr_icao: arrival }]);
    const offer = signed.ok ? signed.data.offers[0] : undefined;
    if (!offer) throw new Error(signed.ok ? 'OFFER_REJECTED' : signed.code);
    const { offer_id: id, token } = offer;
    const shown = { title: '', description: '', reward: 0, aircraftCategory: 'Single' } as const;
    return { ...shown, id, token, departure, arrival, missionType: 'PAX', selectedAircraftId: aircraftId };
  };
  const accept = (mission: ActiveMission, fuelItemId: string | null = null) =>
    v1API.missionAcceptWithItems({
      offerToken: mission.token ?? '',
      missionId: mission.id,
      fuelItemId,
      xpItemId: null,
      undergroundEmailId: null,
      missionJson: JSON.stringify(mission),
      progressJson: JSON.stringify({ preflightGraceExpiresAt: 0 }),
    });

  /** Puts the aircraft on the ground where the mission begins, and lets it depart. */
  const depart = ({ mission }: StoredFlight) => {
    const { token: offerToken = '', selectedAircraftId: aircraftLocalId = 0, departure } = mission;
    return vi.waitFor(async () => {
      const place = places[departure as keyof typeof places];
      backend.say({ type: 'simConnected' }, { type: 'flightData', data: { ...sample, ...place } });
      const departed = await v1API.missionCrewDeparture({ offerToken, aircraftLocalId });
      expect(departed).not.toMatchObject({ code: 'DEPARTURE_GROUND_CHECK_REQUIRED' });
      return departed;
    });
  };

  const prepare = async (flight: StoredFlight): Promise<void> => {
    const { token: offerToken = '', selectedAircraftId: aircraftLocalId = 0 } = flight.mission;
    const input = { offerToken, aircraftLocalId, copilotHiredId: null, timePolicy: 'COMPLETE_CLICK_V1' } as const;
    if (flight.progress.settlementPrep?.requested) await v1API.missionPrepareStatus(input);
    else {
      const settlementPrep = { requested: true, ready: false, settlement: null, blockedCode: null };
      await save({ ...flight, progress: { ...flight.progress, settlementPrep } });
      await v1API.missionPrepareComplete({ ...input, xpElapsedSec: 600, landingGrade: 'Good' });
    }
  };

  /** Does the same as the player's click that completes the flight. Returns the server's answer. */
  const complete = async (flight: StoredFlight) => {
    const { token: offerToken = '' } = flight.mission;
    const xpTiming = { started: true, elapsedSec: 600, settledSec: 600.7 };
    await save({ ...flight, progress: { ...flight.progress, rewardTiming: { xpTiming } } });
    const paid = await v1API.missionComplete({ offerToken, elapsedSec: 9999 });
    if (paid.ok) await gameStateAPI.clearActiveMission();
    return paid;
  };

  /** Takes the next step of the stored mission. Returns the phase before that step, or null without a mission. */
  const flyOn = async (): Promise<MissionPhase | null> => {
    const flight = readFlight();
    if (!flight) return null;
    const { phase, progress } = flight;
    if (phase === 'IDLE') await depart(flight);
    else if (phase === 'AT_DEPARTURE') await save({ ...flight, phase: 'IN_FLIGHT' });
    else if (phase === 'IN_FLIGHT') await save({ ...flight, phase: 'APPROACHING_ARRIVAL' });
    else if (progress.settlementPrep?.ready) await complete(flight);
    else await prepare(flight);
    return phase;
  };

  return { readUser, readFlight, save, signOffer, accept, depart, prepare, complete, flyOn };
};
