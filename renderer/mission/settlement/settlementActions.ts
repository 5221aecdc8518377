/** What the flight and its screen ask for once the aircraft is down, or the player gives up. */
import type { ReceivedFlightData } from '../../../rules/records/telemetry.ts';

/**
 * Has the server work out the pay. Called with every sample at the arrival, and every five seconds from a minute
 * after the landing on. `rollout` is the sample that shows the aircraft rolling out there.
 */
export const requestSettlementPrepare = (_rollout?: ReceivedFlightData): void => undefined;

/** The player reports the flight. At the end of the first leg it begins the second one: `startSecondLeg`. */
export const handleRealComplete = async (): Promise<void> => undefined;
