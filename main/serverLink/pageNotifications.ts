import type { PushToWindow } from '../handlers.ts';
import type { GameServerClientServices } from './gameServerClient.ts';

type Listeners = Pick<
  GameServerClientServices,
  | 'onServerAvailability'
  | 'onPendingSettlementCount'
  | 'onPendingRequests'
  | 'onNextSteps'
  | 'onMissionAcceptanceState'
  | 'onLateAnswer'
>;

/** Creates the functions that pass news from the game server on to the page. */
export const createPageNotifications = (pushToWindow: PushToWindow): Listeners => ({
  onServerAvailability: (availability) => pushToWindow('v1:server-availability', availability),
  onPendingSettlementCount: (count) => pushToWindow('v1:pending-settlements-count', count),
  onPendingRequests: (requests) => pushToWindow('v1:pending-requests-changed', requests),
  onNextSteps: () => pushToWindow('v1:next-steps-left'),
  onMissionAcceptanceState: (state) => pushToWindow('v1:mission-acceptance-state', state),
  onLateAnswer: (answer) => pushToWindow('v1:late-answer', answer),
});
