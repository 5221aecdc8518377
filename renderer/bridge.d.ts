import type { PageApis } from '../bridge/pageApis.ts';

declare global {
  // The objects with which components call the main process, as in `window.appAPI.getVersion()`. Tests replace them.
  interface Window extends Required<PageApis> {}
}
