/** Records how far the server has got with the pay of the mission. */
import type { StateCreator } from 'zustand';
import type { SettlementPrep } from '../../rules/records/missionProgress.ts';
import type { MissionStore, SettlementActions } from './missionStoreTypes.ts';
import { requestMissionSave, saveMission } from './writeMissionToSave.ts';

export const settlementPrepPhase = (prep: SettlementPrep): 'READY' | 'BLOCKED' | 'PREPARING' | 'IDLE' => {
  if (prep.ready && prep.settlement) return 'READY';
  if (prep.blockedCode) return 'BLOCKED';
  return prep.requested ? 'PREPARING' : 'IDLE';
};

export const createSettlementActions: StateCreator<MissionStore, [], [], SettlementActions> = (set, get) => ({
  noteReport: async (report) => {
    set({ report });
    const saved = await Promise.resolve(requestMissionSave(get())).catch(() => false);
    return saved !== false;
  },
  markSettlementPrepRequested: () => {
    const { settlementPrep } = get();
    if (settlementPrep.requested) return;
    set({ settlementPrep: { ...settlementPrep, requested: true } });
    saveMission(get());
  },
  markSettlementPrepReady: (settlement, activateCompletion = true) => {
    if (!settlement) return;
    set({ settlementPrep: { requested: true, ready: true, settlement, blockedCode: null }, canComplete: activateCompletion });
    saveMission(get());
  },
  markSettlementPrepBlocked: (code) => {
    const { settlementPrep } = get();
    if (!code || settlementPrep.ready) return;
    set({ settlementPrep: { ...settlementPrep, blockedCode: code } });
    saveMission(get());
  },
  refuseSettlement: (offerToken, code) => {
    const { activeMission, landingDetection, settlementPrep } = get();
    if (activeMission?.token !== offerToken || (landingDetection.crashDetected && !settlementPrep.ready)) return false;
    const isPayRefused = settlementPrep.ready || settlementPrep.isPayRefused === true;
    const refused = { requested: true, ready: false, settlement: null, blockedCode: code, ...(isPayRefused && { isPayRefused }) };
    set({ settlementPrep: refused, canComplete: false, report: null });
    saveMission(get());
    return true;
  },
  applySettlementPrepStatus: (offerToken, { state, settlement, code }, activateCompletion = true) => {
    const { activeMission, landingDetection, settlementPrep, markSettlementPrepReady, markSettlementPrepBlocked } = get();
    if (activeMission?.token !== offerToken || (landingDetection.crashDetected && !settlementPrep.ready)) return false;
    if (state === 'READY') markSettlementPrepReady(settlement, activateCompletion);
    if (state === 'BLOCKED') markSettlementPrepBlocked(code);
    return true;
  },
  freezeExpectedReward: ({ netProfit }) => {
    const { activeMission: mission } = get();
    if (!mission || mission.expectedNetProfit != null) return;
    set({ activeMission: { ...mission, expectedNetProfit: netProfit } });
    saveMission(get());
  },
});
