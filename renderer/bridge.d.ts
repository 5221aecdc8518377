import type { BridgeObjects } from '../bridge/objects.ts';

declare global {
  // Any component calls them directly: window.appAPI.getVersion(). A test puts its own there.
  interface Window extends Required<BridgeObjects> {}
}
