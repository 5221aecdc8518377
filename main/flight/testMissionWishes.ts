/** For tests: a flying player's wishes about missions. Each wish continues from the state that the earlier wishes have left. */
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { CheckRideStatus } from '../../rules/records/player.ts';
import type { V1Result } from '../../rules/records/server/callResult.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { startFlight } from '../../simulatedFlight/startFlight.ts';
import type { TestProgram } from '../sync/testProgram.ts';
import { type CompanyBeforeWish, defineWish, type Wish } from '../sync/testWishes.ts';
import { createFlyingPlayer } from './testFlyingPlayer.ts';

interface Cockpit {
  readonly game: () => TestProgram;
  /** Returns the address at which the simulator can be reached now. */
  readonly simulator: () => string;
}

const done: V1Result = { ok: true, replayed: false, data: {} };

export const createTestMissionWishes = ({ game, simulator }: Cockpit) => {
  // `say` would report the aircraft's position, but here the simulator itself does that.
  const pilot = () => createFlyingPlayer(game(), { say: () => undefined });
  const readMission = (): ActiveMission & { readonly token: string; readonly selectedAircraftId: number } => {
    const { token = '', selectedAircraftId = 0, ...mission } = pilot().readFlight()?.mission ?? ({} as ActiveMission);
    if (!token) throw new Error('NO_MISSION');
    return { ...mission, token, selectedAircraftId };
  };
  const end = async (token: string): Promise<void> => {
    if (pilot().readFlight()?.mission.token === token) await game().gameStateAPI.clearActiveMission();
  };

  const accept = async ({ aircraft, first }: CompanyBeforeWish, fuelItemId: string | null): Promise<V1Result> => {
    const place = pilot().readUser().current_airport_icao;
    const { id } = [first, ...aircraft].find(({ parked_icao }) => parked_icao === place) ?? first;
    const accepted = await pilot().accept(await pilot().signOffer(id), fuelItemId);
    if (accepted.state === 'FAILED') throw new Error(accepted.code);
    return done;
  };

  const giveUp = async (): Promise<V1Result> => {
    const { v1API, gameStateAPI } = game();
    const { token, selectedAircraftId, isCheckRide } = readMission();
    if (isCheckRide) {
      await gameStateAPI.failCheckRide(token);
      return done;
    }
    const answer = await v1API.missionLeaseAbandon(token, selectedAircraftId);
    const isRefused = !answer.ok && !answer.retryable && readRefusalCode(answer) !== 'OFFER_ALREADY_SETTLED';
    if (answer.ok || isRefused) await end(token);
    return answer;
  };

  const crash = async (): Promise<V1Result> => {
    const flight = pilot().readFlight();
    const { token, selectedAircraftId } = readMission();
    if (flight?.phase !== 'IN_FLIGHT') throw new Error('NOT_IN_THE_AIR');
    await pilot().save({ ...flight, progress: { ...flight.progress, landingDetection: { crashDetected: true } } });
    return game().v1API.missionCrash(token, selectedAircraftId, { cause: 'IMPACT' });
  };

  const takeCheckRide = async (): Promise<V1Result> => {
    const { v1API, gameStateAPI } = game();
    const rating = pilot().readUser().pilot_rating_index + 1;
    const paid = await v1API.checkRidePay(rating);
    const offered = paid.ok ? await v1API.checkRideOffer(rating) : paid;
    if (!offered.ok) return offered;
    const { token, offer_id: id, dep, arr } = offered.data.offer;
    await gameStateAPI.startCheckRide({ status: 'ACTIVE', mission: { offerToken: token } } as CheckRideStatus);
    const shown = { title: '', description: '', reward: 0, aircraftCategory: 'Single', missionType: 'Training' } as const;
    const accepted = await pilot().accept({ id, token, departure: dep.icao, arrival: arr.icao, ...shown, isCheckRide: true });
    if (accepted.state === 'FAILED') throw new Error(accepted.code);
    return done;
  };

  /** Takes the next step of the stored mission. */
  const flyOn = async (): Promise<V1Result> => {
    const { token, selectedAircraftId, isCheckRide, departure, arrival } = readMission();
    const { phase, progress } = pilot().readFlight() ?? {};
    if (isCheckRide) return game().v1API.checkRideGrant(token, 7200);
    if (progress?.landingDetection?.crashDetected) {
      return game().v1API.missionCrash(token, selectedAircraftId, { cause: 'IMPACT' });
    }
    if (phase === 'IDLE') await startFlight({ from: departure, to: arrival, parkedSec: 10_000 }, simulator());
    await pilot().flyOn();
    return done;
  };

  const wishes: readonly Wish[] = [
    defineWish('/v1/missions/lease-abandon', null, giveUp),
    defineWish('/v1/missions/fail', null, crash),
    defineWish('/v1/operations/check-ride/', null, takeCheckRide),
    ...[null, 'ITM_FUEL_A', null, 'ITM_FUEL_A', null, 'ITM_FUEL_A'].map((coupon) =>
      defineWish('/v1/missions/', null, (_, company) => (pilot().readFlight() ? flyOn() : accept(company, coupon))),
    ),
  ];
  return { wishes, pilot, flyOn };
};
