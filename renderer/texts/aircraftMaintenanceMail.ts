import { type TextKey, t } from './texts.ts';

/** Returns the text of a mail from the hub's mechanics, with their name. The caller has to fill in all other placeholders. */
export const formatMaintenanceEmailBody = (key: TextKey, mechanic: string, isIndividual: boolean): string => {
  const body = t(key).replace('{mech}', () => mechanic);
  // The Japanese text introduces the writer as a mechanic. A whole team must not be called that, so the word is removed.
  return isIndividual ? body : body.replace(`整備士の${mechanic}です。`, () => `${mechanic}です。`);
};
