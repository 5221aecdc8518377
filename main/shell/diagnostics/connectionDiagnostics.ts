/** Takes down what happens on the way between the simulator and the page, also for the mission being flown. */
import type { DiagnosticContext, DiagnosticEventName } from './localDiagnostics.ts';

/** Never fails its caller. */
export type RecordConnectionDiagnostic = (event: DiagnosticEventName, context?: DiagnosticContext) => void;

/** Writes nothing yet. */
export const createRecordConnectionDiagnostic = (): RecordConnectionDiagnostic => () => undefined;
