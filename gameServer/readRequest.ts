import { type FieldShapes, shapeWithOnlyFields, unfitValueMarker } from '../rules/valueShapes.ts';
import { invalidRequest } from './refusals.ts';

/**
 * Checks a request, and returns only the fields that `fields` names. If a value doesn't fit, the refusal names it, such as
 * "offers[2].arr_icao".
 */
export const readRequest = <Request extends object>(fields: FieldShapes<Request>, request: unknown): Request => {
  const path: string[] = [];
  const read = shapeWithOnlyFields<Request>(fields)(request, path);
  if (read === unfitValueMarker) throw invalidRequest(path.join('').slice(1) || 'body');
  return read;
};
