/** Asks the server to pay a flight, then ends the mission, writes the records and shows the player the result. */
import type { TotalsAfterFlight } from '../../bridge/gameState.ts';
import type { ActiveMission } from '../../rules/records/mission.ts';
import type { ServerSettlement } from '../../rules/records/missionProgress.ts';
import type { CompletedFlight } from '../../rules/records/server/missionCalls.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { recordCurrentNetWorthSnapshot, submitCurrentLeaderboardSnapshot } from '../company/netWorthSnapshots.ts';
import { useCompetitiveContractStore } from '../contracts/competitiveContractStore.ts';
import { receivePayRefusal } from '../flight/flightPricing.ts';
import { clearAnsweredWish, keepSendingWish, showWishRefusal } from '../flight/unansweredWish.ts';
import { useUnsavedFlightState } from '../flight/unsavedFlightState.ts';
import { runOrLogError } from '../runOrLogError.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useAuthorityStore } from '../state/serverAndSimulatorStatus.ts';
import { settle } from '../state/settle.ts';
import { announceFlightResult, showFlightResult } from './completedFlightResult.ts';
import { completeMission } from './completeMission.ts';
import {
  addFoundItemsToInventory,
  addRewardDescription,
  incrementMissionCount,
  isPayBooked,
  logFlight,
} from './flightLogAndLedger.ts';
import { type FlownFlight, readFlownFlight } from './flownFlight.ts';
import { settleWithoutServer } from './settleWithoutServer.ts';

interface Paid {
  readonly settlement: ServerSettlement;
  /** The server's answer. Null when the flight was settled without a server. */
  readonly server: CompletedFlight | null;
}

/** Tells the player that the flight will never be paid, and allows them to give it up. */
const refuseReport = (code: string): void => {
  void useMissionStore.getState().noteReport(null);
  useUnsavedFlightState.setState({ isReportRefused: true });
  showWishRefusal('mas_settle_fail_title', { code }, 'mas_settle_fail_no_session', 'mas_refused');
};

const endMission = (flight: FlownFlight, { settlement, server }: Paid, figures: TotalsAfterFlight): void => {
  const { mission, copilot, plannedHours, weather } = flight;
  const copilotHiredId = mission.copilotHiredId ?? copilot?.hired_id ?? null;
  const flown = { copilotHiredId, flightHours: plannedHours, depCat: weather.departure, arrCat: weather.arrival };
  const missionXpBeforeH04 = Math.round((settlement.xp_base ?? 0) * (mission.xpBoostMult ?? 1));
  completeMission(settlement.xp_gained, flown, { userXpFromServer: server !== null, missionXpBeforeH04 }, figures);
  const { competitiveContractId } = mission;
  if (competitiveContractId) useCompetitiveContractStore.getState().applyReleasedContract(competitiveContractId, null);
};

/** Writes the records of a paid flight and shows its result. If one step fails, the others still follow. */
const endPaidFlight = async (flight: FlownFlight, paid: Paid, wasPaidBefore: boolean): Promise<void> => {
  const { settlement, server } = paid;
  clearAnsweredWish();
  const flightMin = settlement.flight_time_sec === undefined ? flight.flightMin : settlement.flight_time_sec / 60;
  const player = usePlayerStore.getState();
  // The result is announced before the new values are copied into the store. Otherwise the message about a new level would appear
  // before the result.
  announceFlightResult(flight.mission);
  if (server) {
    player.applyServerEconomy(server.economy);
    player.applyServerVisitedAirports(server.visited_airports);
    // If the server's answer doesn't move the player, the page does. Otherwise the player would stay at the departure airport.
    if (!server.movement) player.setCurrentAirport(flight.mission.arrival);
  }
  // If the program is killed before the mission has left the save, the flight is reported again after the next start. So writing
  // each of the following records twice must do no harm.
  await runOrLogError('[doComplete] 비행 기록 저장 실패: flight log', () => logFlight(flight, settlement, flightMin));
  await runOrLogError('[doComplete] 비행 기록 저장 실패: ledger', () => addRewardDescription(flight, settlement));
  const droppedDefs =
    (await runOrLogError('[doComplete] 비행 기록 저장 실패: items', () =>
      addFoundItemsToInventory(settlement.drops ?? [], wasPaidBefore),
    )) ?? [];
  const career = await runOrLogError('[flight] career', () =>
    player.updateCareerStats({
      flightTime: flightMin,
      distanceNm: flight.distanceNm,
      earnings: settlement.net_earned,
      landingFpm: flight.landing.fpm,
      serverCareer: server?.career ?? null,
    }),
  );
  const aircraft = await runOrLogError('[flight] aircraft', () => incrementMissionCount(flight));
  await runOrLogError('[flight] end of the mission', () => endMission(flight, paid, { career, aircraft }));
  // Reports to the server how far the hired crews have flown during the player's flight.
  void runOrLogError('[ai:side-effect] commitProgress', () => window.v1API.aiCommitProgress());
  void submitCurrentLeaderboardSnapshot();
  void recordCurrentNetWorthSnapshot();
  showFlightResult({
    flight,
    settlement,
    flightMin,
    droppedDefs,
    specialCurrencyGained: settlement.special_granted ?? 0,
    acquiredRatingIndex: null,
  });
};

/** Asks the server to pay the flight, then ends the mission. Without an answer, `reportAgain` is called every half minute. */
export const requestFlightPay = async (mission: ActiveMission, reportAgain: () => unknown): Promise<void> => {
  const flight = readFlownFlight(mission);
  const { token: offerToken } = mission;
  if (!offerToken) {
    // The server doesn't know a mission without a token. The page itself settles such a mission, but only while nobody is signed
    // in.
    const isSignedOut = useAuthorityStore.getState().status.phase === 'OFFLINE';
    if (isSignedOut) await endPaidFlight(flight, { settlement: await settleWithoutServer(flight), server: null }, false);
    else refuseReport('NO_OFFER');
    return;
  }
  const { settlementPrep, rewardTiming } = useMissionStore.getState();
  const { settlement: expected } = settlementPrep;
  const wasPaidBefore = expected !== null && (await isPayBooked(expected).catch(() => false));
  const elapsedSec = rewardTiming.xpTiming?.settledSec;
  await settle(window.v1API.missionComplete({ offerToken, ...(typeof elapsedSec === 'number' && { elapsedSec }) }), {
    done: (server, { replayed }) => endPaidFlight(flight, { settlement: server.settlement, server }, wasPaidBefore || replayed),
    refused: (failure) => receivePayRefusal(offerToken, readRefusalCode(failure)),
    unanswered: (failure) => keepSendingWish({ kind: 'report', ask: reportAgain }, failure),
  });
};
