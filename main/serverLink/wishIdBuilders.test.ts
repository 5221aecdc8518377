import { expect, test } from 'vitest';
import type { MutationBody } from './serverCalls.ts';
import { buildOfferSignatureWishId } from './wishIdBuilders.ts';

test('two requests for offers get different ids even if the offers differ only in their load', () => {
  const wish = (load_factor: number) =>
    buildOfferSignatureWishId({
      dep_icao: 'RKSI',
      assigned_aircraft_instance_id: null,
      offers: [{ arr_icao: 'RJTT', mission_type: 'PAX', load_factor }],
    } as unknown as MutationBody<'missionSignOffers'>);
  expect(wish(0.5)).toBe(wish(0.5));
  expect(wish(0.5)).not.toBe(wish(0.9));
});
