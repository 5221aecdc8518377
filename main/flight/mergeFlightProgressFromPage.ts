/**
 * Merges the flight progress that the page sends into the stored progress. The page can't undo a crash, an invalid flight or a
 * settlement that the server has prepared. If there are both a crash and a settlement, the earlier one counts.
 */
import type { ServerSettlement, StoredMissionProgress } from '../../rules/records/missionProgress.ts';
import { isNumber } from '../readUntypedValues.ts';

/**
 * Returns milliseconds since the epoch, exact enough to tell whether a crash or the settlement came first. Like the page's clock,
 * this one stands still while the computer sleeps.
 */
export const readSubMillisecondClock = (): number => performance.timeOrigin + performance.now();

interface MergedProgress {
  readonly progress: StoredMissionProgress;
  /** The stored settlement, if the page reports a crash that came too late to undo it. */
  readonly readySettlement?: ServerSettlement;
}

type Progress = StoredMissionProgress | null;

export const mergeFlightSafetyProgress = (stored: Progress, incoming: Progress): MergedProgress => {
  const { fuelAircraftTypeId, settlementPrep: receipt, flightValidation } = stored ?? {};
  const { fuelAircraftTypeId: _claimed, ...rest } = incoming ?? {};
  const progress: StoredMissionProgress = {
    ...rest,
    ...(fuelAircraftTypeId && { fuelAircraftTypeId }),
    ...(flightValidation?.invalidated && { flightValidation: { ...rest.flightValidation, invalidated: true } }),
  };

  const landings = [stored?.landingDetection, incoming?.landingDetection];
  const crashes = landings.filter((landing) => landing?.crashDetected === true);
  const hasCrashed = crashes.length > 0;
  const crashTimes = crashes.map((landing) => landing?.crashDetectedAt).filter(isNumber);
  const crashedAt = crashTimes.length > 0 ? Math.min(...crashTimes) : undefined;

  const settlement = receipt?.ready ? receipt.settlement : null;
  const { confirmedAt } = receipt ?? {};
  const crashedFirst = crashedAt !== undefined && isNumber(confirmedAt) && crashedAt < confirmedAt;
  const { crashDetectedAt, ...landing } = progress.landingDetection ?? {};
  if (receipt && settlement && !crashedFirst) {
    const wasValid = hasCrashed && landings.some((one) => one?.touchdownValid === true);
    const landingDetection = { ...landing, crashDetected: false, ...(wasValid && { touchdownValid: true }) };
    const paid = { ...progress, settlementPrep: receipt, landingDetection };
    return hasCrashed ? { progress: paid, readySettlement: settlement } : { progress: paid };
  }
  // Only the server can lift its own refusal to pay. The page might not know of this refusal, and still report the flight as
  // settled.
  const settlementPrep = receipt?.blockedCode && progress.settlementPrep?.ready ? receipt : progress.settlementPrep;
  if (!hasCrashed) return { progress: { ...progress, ...(settlementPrep && { settlementPrep }) } };
  const when = crashedAt !== undefined && { crashDetectedAt: crashedAt };
  const blocked = { ready: false, settlement: null, blockedCode: 'FLIGHT_CRASHED' };
  return {
    progress: {
      ...progress,
      landingDetection: { ...landing, crashDetected: true, ...when, touchdownValid: false },
      settlementPrep: { ...settlementPrep, ...blocked },
    },
  };
};
