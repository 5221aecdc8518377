import { type TextKey, t } from './texts.ts';

/** A mail of the hub's mechanics. Its other places are left for the one who sends it. */
export const formatMaintenanceEmailBody = (key: TextKey, mechanic: string, isIndividual: boolean): string => {
  const body = t(key).replace('{mech}', () => mechanic);
  // A whole team doesn't introduce itself as one mechanic.
  return isIndividual ? body : body.replace(`整備士の${mechanic}です。`, () => `${mechanic}です。`);
};
