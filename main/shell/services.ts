/**
 * Creates the services of the main process on four floors, in this order. Each service can be given those that were created
 * before it, on its own floor or an earlier one.
 *
 * 1. `localServices.ts`: what works without the game server, such as the save
 * 2. `connectionServices.ts`: the connections to game server and simulator, and the mirror, which writes answers into the save
 * 3. `companyServices.ts`: the company's subjects, such as market and staff, each through the `handlers.ts` of its folder
 * 4. `windowContents.ts`: what the page can call
 *
 * A service that has to call a later one gets a function, such as `() => updater.recheckAfterLogin()`, and must not call it
 * before all services exist. Only `retrySchedule` gets its function later: `runProgram.ts` passes it to `start`.
 */
import { createCompanyServices } from './companyServices.ts';
import { createConnectionServices } from './connectionServices.ts';
import { createLocalServices, type ServiceSurroundings } from './localServices.ts';
import { createWindowContents } from './windowContents.ts';

export const createServices = (surroundings: ServiceSurroundings) => {
  const local = createLocalServices(surroundings);
  const connections = createConnectionServices(surroundings, local);
  const company = createCompanyServices(surroundings, local, connections);
  return { local, connections, company, contents: createWindowContents(surroundings, local, connections, company) };
};
