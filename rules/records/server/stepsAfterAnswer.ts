/**
 * What the player wants to happen as soon as the server has answered a request, such as hiring the employee who was just drawn by
 * lot. This step is stored with the request until it is done, so that neither a lost answer nor a restart forgets it. It names
 * people and aircraft by the server's ids, because their ids in the save change when the save is replaced.
 */
import { fits, listOf, nonEmptyText, nullOr, number, type Shape, shapeWithFields, unfitValueMarker } from '../../valueShapes.ts';

export type StepAfterAnswer =
  /** The player takes the captain's seat in this aircraft. Null: the player leaves the current seat. */
  | { readonly kind: 'TAKE_SEAT'; readonly aircraft: string | null }
  /** The employee gets this seat at the hub, as soon as its current holder has left it. */
  | { readonly kind: 'POST_AT_HUB'; readonly employee: string; readonly seat: number }
  /** These employees are hired next. Null: everybody whom the player has just drawn by lot. */
  | { readonly kind: 'HIRE'; readonly employees: readonly string[] | null }
  /** The aircraft's crew takes off, now that the lease has been renewed. */
  | { readonly kind: 'DISPATCH'; readonly aircraft: string }
  /** The player is offered the check ride's mission, now that the fee is paid. */
  | { readonly kind: 'CHECK_RIDE'; readonly ratingIndex: number };

export type StepAfterAnswerKind = StepAfterAnswer['kind'];
export type StepAfterAnswerOfKind<Kind extends StepAfterAnswerKind> = Extract<StepAfterAnswer, { readonly kind: Kind }>;

/** The step that is to follow a request. Null removes the planned step, and undefined keeps it. */
export type PlannedStep = StepAfterAnswer | null | undefined;

const shapes: { readonly [Kind in StepAfterAnswerKind]: Shape<Omit<StepAfterAnswerOfKind<Kind>, 'kind'>> } = {
  TAKE_SEAT: shapeWithFields({ aircraft: nullOr(nonEmptyText) }),
  POST_AT_HUB: shapeWithFields({ employee: nonEmptyText, seat: number }),
  HIRE: shapeWithFields({ employees: nullOr(listOf(nonEmptyText)) }),
  DISPATCH: shapeWithFields({ aircraft: nonEmptyText }),
  CHECK_RIDE: shapeWithFields({ ratingIndex: number }),
};

/** Whether a new step replaces earlier ones of its kind. The player can only take one seat, so the last wish counts. */
export const replacesEarlierSteps: Readonly<Record<StepAfterAnswerKind, boolean>> = {
  TAKE_SEAT: true,
  POST_AT_HUB: false,
  HIRE: false,
  DISPATCH: false,
  CHECK_RIDE: false,
};

const isKind = (kind: string): kind is StepAfterAnswerKind => Object.hasOwn(shapes, kind);

/** Refuses a step of a kind that only newer versions of the game have. */
export const stepAfterAnswerShape: Shape<StepAfterAnswer> = (value) => {
  if (!fits(shapeWithFields({ kind: nonEmptyText }), value) || !isKind(value.kind)) return unfitValueMarker;
  const shape: Shape<object> = shapes[value.kind];
  return fits(shape, value) ? (value as StepAfterAnswer) : unfitValueMarker;
};
