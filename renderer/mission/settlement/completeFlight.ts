/** The flight is reported: the server pays it, the mission ends, the books are kept, and the player sees what it brought. */
import type { ActiveMission } from '../../../rules/records/mission.ts';
import type { ServerSettlement } from '../../../rules/records/missionProgress.ts';
import type { CompletedFlight } from '../../../rules/records/server/missionCalls.ts';
import { recordCurrentNetWorthSnapshot, submitCurrentLeaderboardSnapshot } from '../../company/snapshots.ts';
import { useCompetitiveContractStore } from '../../planning/contracts/competitiveContractStore.ts';
import { completeMission } from '../../state/completeMission.ts';
import { useMissionStore } from '../../state/missionStore.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAuthorityStore } from '../../state/statusStores.ts';
import { announceCompletion, showCompletion } from './completion.ts';
import { bookReward, countMission, isBooked, keepDrops, logFlight } from './flightRecords.ts';
import { type FlownFlight, readFlownFlight } from './flownFlight.ts';
import { settleLocally } from './settleLocally.ts';

interface Paid {
  readonly settlement: ServerSettlement;
  /** Null when no server has settled the flight. */
  readonly server: CompletedFlight | null;
}

/** Or the code of the refusal: then nothing has happened, and the flight can be reported again. */
const askForPay = async (flight: FlownFlight): Promise<Paid | string> => {
  const { token: offerToken } = flight.mission;
  if (!offerToken) {
    // What the server owes it pays later: only a mission that it never knew may end without it.
    const isSignedOut = useAuthorityStore.getState().status.phase === 'OFFLINE';
    return isSignedOut ? { settlement: await settleLocally(flight), server: null } : 'NO_OFFER';
  }
  const elapsedSec = useMissionStore.getState().rewardTiming.xpTiming?.settledSec;
  const answer = await window.v1API
    .missionComplete({ offerToken, ...(typeof elapsedSec === 'number' && { elapsedSec }) })
    .catch(() => null);
  return answer?.ok ? { settlement: answer.data.settlement, server: answer.data } : (answer?.code ?? 'NETWORK');
};

/** The flight is paid: whatever goes wrong from here on must not keep the player from seeing it, or from the rest. */
const attempt = async <Result>(what: string, act: () => Result | Promise<Result>): Promise<Result | undefined> => {
  try {
    return await act();
  } catch (error) {
    console.error(`[flight] ${what}:`, error);
    return undefined;
  }
};

const endMission = ({ mission, copilot, plannedHours, weather }: FlownFlight, { settlement, server }: Paid): void => {
  const copilotHiredId = mission.copilotHiredId ?? copilot?.hired_id ?? null;
  const flown = { copilotHiredId, flightHours: plannedHours, depCat: weather.departure, arrCat: weather.arrival };
  completeMission(settlement.xp_gained, flown, {
    userXpFromServer: server !== null,
    missionXpBeforeH04: Math.round((settlement.xp_base ?? 0) * (mission.xpBoostMult ?? 1)),
  });
  const { competitiveContractId } = mission;
  if (competitiveContractId) useCompetitiveContractStore.getState().applyReleasedContract(competitiveContractId, null);
};

/** Null once the flight is paid, else the code of the refusal. */
export const completeFlight = async (mission: ActiveMission): Promise<string | null> => {
  window.v1API.diagMark('doCompleteEntry');
  const flight = readFlownFlight(mission);
  const { settlement: expected } = useMissionStore.getState().settlementPrep;
  const wasPaidBefore = expected !== null && (await isBooked(expected).catch(() => false));
  const paid = await askForPay(flight);
  if (typeof paid === 'string') return paid;

  const { settlement, server } = paid;
  const flightMin = settlement.flight_time_sec === undefined ? flight.flightMin : settlement.flight_time_sec / 60;
  const player = usePlayerStore.getState();
  // Before anything else: a new level is celebrated after the flight.
  announceCompletion(mission);
  if (server) {
    player.applyServerEconomy(server.economy);
    player.applyServerVisitedAirports(server.visited_airports);
  }
  await attempt('end of the mission', () => endMission(flight, paid));
  await attempt('career', () =>
    player.updateCareerStats({
      flightTime: flightMin,
      distanceNm: flight.distanceNm,
      earnings: settlement.net_earned,
      landingFpm: flight.landing.fpm,
      serverCareer: server?.career ?? null,
    }),
  );
  await attempt('aircraft', () => countMission(flight));
  // The flights of the hired crews have gone on meanwhile.
  void attempt('hired crews', () => window.v1API.aiCommitProgress());
  void submitCurrentLeaderboardSnapshot();
  void recordCurrentNetWorthSnapshot();
  await attempt('flight log', () => logFlight(flight, settlement, flightMin));
  await attempt('ledger', () => bookReward(flight, settlement));
  const droppedDefs = (await attempt('items', () => keepDrops(settlement.drops ?? [], wasPaidBefore))) ?? [];
  showCompletion({
    ...{ flight, settlement, flightMin, droppedDefs },
    specialCurrencyGained: settlement.special_granted ?? 0,
    acquiredRatingIndex: null,
  });
  return null;
};
