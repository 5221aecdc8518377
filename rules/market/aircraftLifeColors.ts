/** The colour in which the market shows how much life an aircraft has left: green, amber or red. */

const GREEN = '#58C98B';
const AMBER = '#E2A84F';
const RED = '#E66B6B';

/** Returns the colour for an aircraft of the company. */
export const lifeColor = (remainingHours: number, totalHours: number): string => {
  const share = totalHours > 0 ? remainingHours / totalHours : 1;
  if (share >= 0.6) return GREEN;
  return share >= 0.3 ? AMBER : RED;
};

/** Returns the colour for a used aircraft on sale. Its limits differ, because none has more than 60 % of its life left. */
export const usedAircraftLifeColor = (lifeRatio: number): string => {
  const percent = Math.round(lifeRatio * 100);
  if (percent >= 50) return GREEN;
  return percent >= 40 ? AMBER : RED;
};
