/**
 * Passes the simulator's messages on to the page, reduced to the part that the page needs. A page that has just loaded should
 * subscribe before it asks for the current state. Otherwise it could miss a change.
 */
import type { AirportFacilityResult, FlightData, SimCrashSignal, SimFlightState } from '../rules/records/simulatorMessages.ts';
import { number, text } from '../rules/valueShapes.ts';
import {
  declareAnswerType,
  declareArguments,
  declarePayloadType,
  noArguments,
  pushChannel,
  requestChannel,
} from './channelDeclarations.ts';

const news = <Channel extends string>(channel: Channel) =>
  pushChannel(channel, declarePayloadType<[message: object]>(), () => []);

export const simAPI = {
  onBridgeConnected: pushChannel('sim:bridge:connected', declarePayloadType<[]>()),
  onBridgeDisconnected: pushChannel('sim:bridge:disconnected', declarePayloadType<[]>()),
  onSimConnected: news('sim:simConnected'),
  onSimDisconnected: news('sim:simDisconnected'),
  onFlightData: pushChannel(
    'sim:flightData',
    declarePayloadType<[message: { readonly data: FlightData }]>(),
    ({ data }): [sample: FlightData] => [data],
  ),
  onSimCrash: pushChannel(
    'sim:simCrash',
    declarePayloadType<[message: { readonly data: SimCrashSignal }]>(),
    ({ data }): [signal: SimCrashSignal] => [data],
  ),
  onSimSessionStarted: news('sim:simSessionStarted'),
  onSimSessionEnded: news('sim:simSessionEnded'),
  /** The simulator is paused when `flags` is above 0. */
  onSimPauseEx1: pushChannel(
    'sim:simPauseEx1',
    declarePayloadType<[message: { readonly value: number }]>(),
    ({ value }): [flags: number] => [value],
  ),
  /** `state` is 1 while a flight runs in the simulator. */
  onSimState: pushChannel(
    'sim:simState',
    declarePayloadType<[message: { readonly value: number }]>(),
    ({ value }): [state: number] => [value],
  ),

  /** Returns whether the simulator is connected, or null when the backend hasn't reported that yet. */
  getCurrentStatus: requestChannel('sim:get-current-status', noArguments, declareAnswerType<boolean | null>()),
  getCurrentFlightState: requestChannel('sim:get-current-flight-state', noArguments, declareAnswerType<SimFlightState>()),
  getAirportFacility: requestChannel(
    'sim:get-airport-facility',
    declareArguments<[icao: string]>(text),
    declareAnswerType<AirportFacilityResult>(),
  ),
  /** Sets the time between two samples, in milliseconds. */
  setPollRate: requestChannel('sim:set-poll-rate', declareArguments<[ms: number]>(number), declareAnswerType<true>()),
} as const;
