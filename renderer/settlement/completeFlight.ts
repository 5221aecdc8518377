/** The flight is reported: the server pays it, the mission ends, the books are kept, and the player sees what it brought. */
import type { FlownFigures } from '../../bridge/gameState.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import type { CompletedFlight } from '../../rules/records/server/missionCalls.ts';
import { reasonOf } from '../../rules/serverRefusal.ts';
import { attempt } from '../attempt.ts';
import { recordCurrentNetWorthSnapshot, submitCurrentLeaderboardSnapshot } from '../company/snapshots.ts';
import { useCompetitiveContractStore } from '../contracts/competitiveContractStore.ts';
import { useFlightScreen } from '../flight/flightScreen.ts';
import { closeWish, keepAsking, tellRefusal } from '../flight/openWish.ts';
import { refusePay } from '../flight/settlementNews.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { settle } from '../state/settle.ts';
import { useAuthorityStore } from '../state/statusStores.ts';
import { completeMission } from './completeMission.ts';
import { announceCompletion, showCompletion } from './completion.ts';
import { bookReward, countMission, isBooked, keepDrops, logFlight } from './flightRecords.ts';
import { type FlownFlight, readFlownFlight } from './flownFlight.ts';
import { settleLocally } from './settleLocally.ts';

interface Paid {
  readonly settlement: ServerSettlement;
  /** Null when no server has settled the flight. */
  readonly server: CompletedFlight | null;
}

/** It will never be settled: the player may give it up. */
const refuseReport = (code: string): void => {
  void useMissionStore.getState().noteReport(null);
  useFlightScreen.setState({ isReportRefused: true });
  tellRefusal('mas_settle_fail_title', { code }, 'mas_settle_fail_no_session', 'mas_refused');
};

const endMission = (flight: FlownFlight, { settlement, server }: Paid, figures: FlownFigures): void => {
  const { mission, copilot, plannedHours, weather } = flight;
  const copilotHiredId = mission.copilotHiredId ?? copilot?.hired_id ?? null;
  const flown = { copilotHiredId, flightHours: plannedHours, depCat: weather.departure, arrCat: weather.arrival };
  const missionXpBeforeH04 = Math.round((settlement.xp_base ?? 0) * (mission.xpBoostMult ?? 1));
  completeMission(settlement.xp_gained, flown, { userXpFromServer: server !== null, missionXpBeforeH04 }, figures);
  const { competitiveContractId } = mission;
  if (competitiveContractId) useCompetitiveContractStore.getState().applyReleasedContract(competitiveContractId, null);
};

/** The flight is paid: whatever goes wrong from here on must not keep the player from seeing it, or from the rest. */
const endPaidFlight = async (flight: FlownFlight, paid: Paid, wasPaidBefore: boolean): Promise<void> => {
  const { settlement, server } = paid;
  closeWish();
  const flightMin = settlement.flight_time_sec === undefined ? flight.flightMin : settlement.flight_time_sec / 60;
  const player = usePlayerStore.getState();
  // Before anything else: a new level is celebrated after the flight.
  announceCompletion(flight.mission);
  if (server) {
    player.applyServerEconomy(server.economy);
    player.applyServerVisitedAirports(server.visited_airports);
    // A server that doesn't say who has moved leaves the player where he took off.
    if (!server.movement) player.setCurrentAirport(flight.mission.arrival);
  }
  // Until the mission leaves the save, a program that is killed reports it again: all of this can be written twice.
  await attempt('[flight] flight log', () => logFlight(flight, settlement, flightMin));
  await attempt('[flight] ledger', () => bookReward(flight, settlement));
  const droppedDefs = (await attempt('[flight] items', () => keepDrops(settlement.drops ?? [], wasPaidBefore))) ?? [];
  const career = await attempt('[flight] career', () =>
    player.updateCareerStats({
      flightTime: flightMin,
      distanceNm: flight.distanceNm,
      earnings: settlement.net_earned,
      landingFpm: flight.landing.fpm,
      serverCareer: server?.career ?? null,
    }),
  );
  const aircraft = await attempt('[flight] aircraft', () => countMission(flight));
  await attempt('[flight] end of the mission', () => endMission(flight, paid, { career, aircraft }));
  // The flights of the hired crews have gone on meanwhile.
  void attempt('[flight] hired crews', () => window.v1API.aiCommitProgress());
  void submitCurrentLeaderboardSnapshot();
  void recordCurrentNetWorthSnapshot();
  showCompletion({
    flight,
    settlement,
    flightMin,
    droppedDefs,
    specialCurrencyGained: settlement.special_granted ?? 0,
    acquiredRatingIndex: null,
  });
};

/** Ends the mission, once the flight is paid. `reportAgain` runs while there is no answer. */
export const completeFlight = async (mission: ActiveMission, reportAgain: () => unknown): Promise<void> => {
  window.v1API.diagMark('doCompleteEntry');
  const flight = readFlownFlight(mission);
  const { token: offerToken } = mission;
  if (!offerToken) {
    // What the server owes it pays later: only a mission that it never knew may end without it.
    const isSignedOut = useAuthorityStore.getState().status.phase === 'OFFLINE';
    if (isSignedOut) await endPaidFlight(flight, { settlement: await settleLocally(flight), server: null }, false);
    else refuseReport('NO_OFFER');
    return;
  }
  const { settlementPrep, rewardTiming } = useMissionStore.getState();
  const { settlement: expected } = settlementPrep;
  const wasPaidBefore = expected !== null && (await isBooked(expected).catch(() => false));
  const elapsedSec = rewardTiming.xpTiming?.settledSec;
  await settle(window.v1API.missionComplete({ offerToken, ...(typeof elapsedSec === 'number' && { elapsedSec }) }), {
    done: (server, { replayed }) => endPaidFlight(flight, { settlement: server.settlement, server }, wasPaidBefore || replayed),
    refused: (failure) => refusePay(offerToken, reasonOf(failure)),
    unanswered: (failure) => keepAsking({ kind: 'report', ask: reportAgain }, failure),
  });
};
