import { expect, test } from 'vitest';
import { lifeColor, usedAircraftLifeColor } from './aircraftLifeColors.ts';

const [green, amber, red] = ['#58C98B', '#E2A84F', '#E66B6B'];

test("an aircraft's remaining life is shown in green, amber or red, with different limits for used aircraft on sale", () => {
  expect([lifeColor(60, 100), lifeColor(59, 100), lifeColor(30, 100), lifeColor(29, 100)]).toEqual([green, amber, amber, red]);
  expect(lifeColor(10, 0)).toBe(green);
  expect([0.5, 0.49, 0.4, 0.39].map(usedAircraftLifeColor)).toEqual([green, amber, amber, red]);
});
