/** Texts of the start-up overlay, which shows before the interface and its large tables are loaded. */
import { lookUp } from './lookUp.ts';
import { startup } from './tables/startup.ts';

export const t = (key: keyof typeof startup): string => lookUp(startup, key);
