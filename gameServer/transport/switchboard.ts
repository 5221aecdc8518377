/** The switches for a tester outside of the server's own process. */
import { Refusal } from '../refusals.ts';
import type { Switches } from '../switches.ts';
import { type Incoming, json, type Outgoing, readJson } from './message.ts';

const PREFIX = '/_test/';

/** "reward-event" is `rewardEvent` there. */
const memberName = (path: string): string => path.slice(PREFIX.length).replace(/-(\w)/g, (_, letter) => letter.toUpperCase());

/** Null for a request of the game. */
export const createSwitchboard = (switches: Switches) => {
  const members = new Map<string, (options: never) => unknown>(Object.entries(switches));
  return (incoming: Incoming): Outgoing | null => {
    // A page from elsewhere can have anything fetched, as a picture for one, without a word on where it comes from.
    if (incoming.method !== 'POST' || !incoming.path.startsWith(PREFIX)) return null;
    const act = members.get(memberName(incoming.path));
    if (!act) return json({ success: false, error: 'NO_SUCH_SWITCH', switches: [...members.keys()] }, 404);
    try {
      return json({ success: true, data: act(readJson(incoming) as never) ?? {} });
    } catch (error) {
      if (error instanceof Refusal) return json({ success: false, error: error.message }, error.status);
      throw error;
    }
  };
};
