/** A deal whose answer was lost may stand in the server's books, and nowhere else. */
import { bringCompanyInLine } from '../shell/signIn/useCompanyData.ts';
import { useServerAvailabilityStore } from '../state/statusStores.ts';

let stopFollowing: (() => void) | null = null;

const look = async (): Promise<void> => {
  const { status } = useServerAvailabilityStore.getState().availability;
  // Otherwise it may take hours until somebody asks the server for something.
  if (status === 'unknown') await window.v1API.ping();
  if (status !== 'online') return;
  stopFollowing?.();
  stopFollowing = null;
  await bringCompanyInLine();
};

const lookAndReport = (): void => void look().catch((error) => console.error('[lost deal]', error));

/** The company shows what became of it as soon as the server answers, also when the player doesn't try again. */
export const followLostDeal = (): void => {
  stopFollowing ??= useServerAvailabilityStore.subscribe(lookAndReport);
  lookAndReport();
};
