/** A telemetry sample for tests: an airliner that is parked at Incheon. */
import type { FlightData } from '../records/simulatorMessages.ts';

export const exampleTelemetry = {
  latitude: 37.46,
  longitude: 126.44,
  altitude: 23,
  agl: 0,
  heading: 330,
  groundSpeed: 0,
  verticalSpeed: 0,
  gForce: 1,
  onGround: true,
  simRate: 1,
  isSlewActive: false,
  ambientInCloud: false,
  title: 'Airliner',
  atcType: 'WL',
  atcModel: 'A1',
  liveryName: 'Blue',
  liveryFolder: 'blue',
} satisfies FlightData;
