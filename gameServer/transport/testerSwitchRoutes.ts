/** Lets a tester use the switches over HTTP, from outside the server's own process. */
import { Refusal } from '../refusals.ts';
import type { TesterSwitches } from '../testerSwitches.ts';
import { createJsonResponse, type IncomingRequest, type OutgoingResponse, readJson } from './httpRequestAndResponse.ts';

const PREFIX = '/_test/';

/** Returns the name of the switch that a path means: `rewardEvent` for "/_test/reward-event". */
const memberName = (path: string): string => path.slice(PREFIX.length).replace(/-(\w)/g, (_, letter) => letter.toUpperCase());

/** Creates the function that answers requests for switches. It returns null for a request from the game. */
export const createTesterSwitchRoutes = (switches: TesterSwitches) => {
  const members = new Map<string, (options: never) => unknown>(Object.entries(switches));
  return (incoming: IncomingRequest): OutgoingResponse | null => {
    // A web page from elsewhere could send a GET, for example for a picture, without naming its origin. So only a POST counts.
    if (incoming.method !== 'POST' || !incoming.path.startsWith(PREFIX)) return null;
    const act = members.get(memberName(incoming.path));
    if (!act) return createJsonResponse({ success: false, error: 'NO_SUCH_SWITCH', switches: [...members.keys()] }, 404);
    try {
      return createJsonResponse({ success: true, data: act(readJson(incoming) as never) ?? {} });
    } catch (error) {
      if (error instanceof Refusal) return createJsonResponse({ success: false, error: error.message }, error.status);
      throw error;
    }
  };
};
