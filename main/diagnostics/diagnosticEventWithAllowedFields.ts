/**
 * Turns any input into an event of the diagnostic log, and leaves out all fields that aren't allowed there.
 * `rules/records/diagnosticEvents.ts` lists the allowed events and fields.
 */
import {
  type DiagnosticContext,
  type DiagnosticEventName,
  diagnosticEvents,
  diagnosticFieldShapes,
  diagnosticIdShape,
  type FlightFailureReason,
  flightFailureReasons,
} from '../../rules/records/diagnosticEvents.ts';
import { fits, oneOf, type Shape } from '../../rules/valueShapes.ts';
import { type Fields, fieldsOf } from '../readUntypedValues.ts';

export interface DiagnosticEvent {
  /** ISO time in UTC. */
  readonly timestamp: string;
  /** The id of the program's run in which the event happened. */
  readonly session_id: string;
  readonly event: DiagnosticEventName;
  readonly context: Fields;
  readonly reason?: FlightFailureReason;
  readonly correlation_id?: string;
}

const isEventName = (value: unknown): value is DiagnosticEventName =>
  typeof value === 'string' && Object.hasOwn(diagnosticEvents, value);
const knownReason = oneOf(...flightFailureReasons);

/** Returns only those fields of `given` that are allowed for this event. */
export const pickAllowedEventFields = <Event extends DiagnosticEventName>(
  event: Event,
  given: unknown,
): DiagnosticContext<Event> => {
  const allowed: readonly string[] = diagnosticEvents[event];
  const forms: Readonly<Record<string, Shape<unknown>>> = diagnosticFieldShapes;
  const told = Object.entries(fieldsOf(given)).filter(([key, value]) => {
    const form = allowed.includes(key) && forms[key];
    return form && fits(form, value);
  });
  return Object.fromEntries(told) as DiagnosticContext<Event>;
};

/** Returns the event with its allowed fields only, or null when the diagnostic log doesn't accept the event. */
export const normalized = (input: unknown, timestamp: string, session_id: string): DiagnosticEvent | null => {
  const { event, context, reason, correlation_id } = fieldsOf(input);
  if (!isEventName(event) || (event === 'DIRECT_FLIGHT_FAILED' && !fits(knownReason, reason))) return null;
  return {
    timestamp,
    session_id,
    event,
    context: pickAllowedEventFields(event, context),
    ...(fits(knownReason, reason) && { reason }),
    ...(fits(diagnosticIdShape, correlation_id) && { correlation_id }),
  };
};
