/**
 * What the player wants once the server has answered a request. It stands beside that request until it is done, so that
 * neither a lost answer nor a restart forgets it. People and aircraft have the server's ids here: the save may be replaced
 * meanwhile, and with it all ids of its own.
 */
import { fields, fits, listOf, nullOr, number, type Shape, unfit, word } from '../../shapes.ts';

export type NextStep =
  /** He takes the captain's seat himself. Null: he leaves his own. */
  | { readonly kind: 'TAKE_SEAT'; readonly aircraft: string | null }
  /** Somebody takes over the post at the hub that its holder leaves. */
  | { readonly kind: 'POST_AT_HUB'; readonly employee: string; readonly seat: number }
  /** They get their contracts too. Null: whoever has just been drawn. */
  | { readonly kind: 'HIRE'; readonly employees: readonly string[] | null }
  /** The crew takes off: its aircraft has been leased for another week. */
  | { readonly kind: 'DISPATCH'; readonly aircraft: string }
  /** The fee is paid: the server offers the flight. */
  | { readonly kind: 'CHECK_RIDE'; readonly ratingIndex: number };

export type NextStepKind = NextStep['kind'];
export type NextStepOf<Kind extends NextStepKind> = Extract<NextStep, { readonly kind: Kind }>;

/** Null: nothing any more. Undefined: what stands beside the request already. */
export type PlannedStep = NextStep | null | undefined;

const shapes: { readonly [Kind in NextStepKind]: Shape<Omit<NextStepOf<Kind>, 'kind'>> } = {
  TAKE_SEAT: fields({ aircraft: nullOr(word) }),
  POST_AT_HUB: fields({ employee: word, seat: number }),
  HIRE: fields({ employees: nullOr(listOf(word)) }),
  DISPATCH: fields({ aircraft: word }),
  CHECK_RIDE: fields({ ratingIndex: number }),
};

/** He sits in one aircraft: a later wish ends the earlier ones. */
export const onlyLastCounts: Readonly<Record<NextStepKind, boolean>> = {
  TAKE_SEAT: true,
  POST_AT_HUB: false,
  HIRE: false,
  DISPATCH: false,
  CHECK_RIDE: false,
};

const isKind = (kind: string): kind is NextStepKind => Object.hasOwn(shapes, kind);

/** One of a newer version is none. */
export const nextStep: Shape<NextStep> = (value) => {
  if (!fits(fields({ kind: word }), value) || !isKind(value.kind)) return unfit;
  const shape: Shape<object> = shapes[value.kind];
  return fits(shape, value) ? (value as NextStep) : unfit;
};
