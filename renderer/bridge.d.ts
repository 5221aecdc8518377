import type { BridgeObjects } from '../bridge/objects.ts';

declare global {
  // The objects with which components call the main process, as in `window.appAPI.getVersion()`. Tests replace them.
  interface Window extends Required<BridgeObjects> {}
}
