/** All calls under "/v1/" with their endpoints. The compiler reports a call without an endpoint. */
import type { ServerCalls } from '../rules/records/server/calls.ts';
import { account } from './areas/account.ts';
import { aircraftMaintenance } from './areas/aircraftMaintenance.ts';
import { autonomousFlights } from './areas/autonomousFlights.ts';
import { checkRides } from './areas/checkRides.ts';
import { competitiveContracts } from './areas/competitiveContracts.ts';
import { economy } from './areas/economy.ts';
import { fleet } from './areas/fleet.ts';
import { market } from './areas/market.ts';
import { missions } from './areas/missions.ts';
import { staff } from './areas/staff.ts';
import type { EndpointGroup } from './endpointDefinition.ts';

export const endpoints: EndpointGroup<ServerCalls> = {
  ...account,
  ...missions,
  ...economy,
  ...fleet,
  ...market,
  ...aircraftMaintenance,
  ...checkRides,
  ...staff,
  ...autonomousFlights,
  ...competitiveContracts,
};
