/** All calls under "/v1/" with their endpoints. The compiler reports a call without an endpoint. */
import type { ServerCalls } from '../rules/records/server/calls.ts';
import type { EndpointGroup } from './endpointDefinition.ts';
import { account } from './endpoints/account.ts';
import { aircraftMaintenance } from './endpoints/aircraftMaintenance.ts';
import { autonomousFlights } from './endpoints/autonomousFlights.ts';
import { checkRides } from './endpoints/checkRides.ts';
import { competitiveContracts } from './endpoints/competitiveContracts.ts';
import { economy } from './endpoints/economy.ts';
import { fleet } from './endpoints/fleet.ts';
import { market } from './endpoints/market.ts';
import { missions } from './endpoints/missions.ts';
import { staff } from './endpoints/staff.ts';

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
