/**
 * Every call to the game server under "/v1/": its request, and the `data` of a successful reply. A name in braces in a path
 * stands for the request's field of that name. The other fields of a GET request are sent in its query.
 */
import type { AccountCalls } from './accountCalls.ts';
import type { AircraftMaintenanceCalls } from './aircraftMaintenanceCalls.ts';
import type { AutonomousCalls } from './autonomousCalls.ts';
import type { CheckRideCalls } from './checkRideCalls.ts';
import type { CompetitiveContractCalls } from './competitiveContractCalls.ts';
import type { EconomyCalls } from './economyCalls.ts';
import type { FleetCalls } from './fleetCalls.ts';
import type { MarketCalls } from './marketCalls.ts';
import type { MissionCalls } from './missionCalls.ts';
import type { StaffCalls } from './staffCalls.ts';

export interface ServerCalls
  extends AccountCalls,
    MissionCalls,
    CheckRideCalls,
    EconomyCalls,
    FleetCalls,
    MarketCalls,
    AircraftMaintenanceCalls,
    StaffCalls,
    AutonomousCalls,
    CompetitiveContractCalls {}

export type ServerCallName = keyof ServerCalls;
export type ServerReplyData<Name extends ServerCallName> = ServerCalls[Name]['reply'];
export type ServerRequest<Name extends ServerCallName> = ServerCalls[Name]['request'];
