/** Texts of the start-up overlay, which shows before the interface and its large tables are loaded. */
import { findText } from './findText.ts';
import { startup } from './tables/startup.ts';

export const t = (key: keyof typeof startup): string => findText(startup, key);
