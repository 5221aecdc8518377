/** Whether notices about finished maintenance cover the screen. */
import { gameProgressStorage } from '../../state/gameProgressStorage.ts';

export const subscribeMaintenanceCover = (listener: () => void): (() => void) => {
  window.addEventListener('wl:maintenance-notice-added', listener);
  return () => window.removeEventListener('wl:maintenance-notice-added', listener);
};

/** A damaged list counts as empty. */
const readMaintenanceCompleteNotices = (): readonly unknown[] => {
  try {
    const notices: unknown = JSON.parse(gameProgressStorage.getItem('wl_maintenance_complete_notices') ?? '[]');
    return Array.isArray(notices) ? notices : [];
  } catch {
    return [];
  }
};

export const maintenanceCoverSnapshot = (): boolean => readMaintenanceCompleteNotices().length > 0;
