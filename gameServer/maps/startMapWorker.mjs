/** A new thread can't read TypeScript before it has been told how. */
import { register } from 'tsx/esm/api';

register();
await import('./mapWorker.ts');
