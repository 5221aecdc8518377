import { refreshMovementProjection } from '../state/movementProjection.ts';

/** Has the main process ask the server which missions hired crews fly. False when it could not. */
export const reconcileAiWithServer = async (): Promise<boolean> => {
  const { ok } = await window.v1API.aiReconcile();
  if (ok) refreshMovementProjection();
  return ok;
};
