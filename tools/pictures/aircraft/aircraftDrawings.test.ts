import { expect, test } from 'vitest';
import { aircraft } from '../../data/aircraft.ts';
import { aircraftDrawings } from './aircraftDrawings.ts';

test('every aircraft type has a picture', () => {
  const paths = aircraft.map(({ image_key }) => `images/aircraft/${image_key}.png`);
  expect(aircraftDrawings.flatMap((drawing) => drawing.paths).sort()).toEqual(paths.sort());
});
