/**
 * Creates the diagnostic file that players can save for the game's developers, and answers the page's calls that record events.
 */
import { release } from 'node:os';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { Desktop, DesktopWindow } from '../../desktop/desktop.ts';
import type { Clock } from '../clock.ts';
import { numberOrTextAsText, textOrEmpty } from '../readUntypedValues.ts';
import type { DiagnosticEvent } from './diagnosticEventWithAllowedFields.ts';
import type { Diagnostics } from './diagnostics.ts';
import { diagnosticErrorContext } from './failedServerCalls.ts';
import { recordPageEvent } from './fleetAuditLog.ts';
import { DIAGNOSTIC_MAX_BYTES, DIAGNOSTIC_MAX_FILES, DIAGNOSTIC_RETENTION_MS } from './localDiagnostics.ts';
import type { MissionHistoryExport } from './missionDiagnosticHistory.ts';

interface DiagnosticExportServices {
  readonly desktop: Pick<Desktop, 'version'>;
  readonly mainWindow: () => Pick<DesktopWindow, 'saveFile'> | null;
  readonly diagnostics: Diagnostics;
  readonly currentAccountScope: () => string | null;
  readonly clock: Pick<Clock, 'now'>;
}

interface Selection {
  readonly events: readonly DiagnosticEvent[];
  /** ISO time. The file contains all events since then that belong to no mission. Earlier ones can be missing. */
  readonly included_from: string;
}

/**
 * Selects the events of all missions in the mission history, and also events from around the same time that belong to no mission.
 */
export const selectExportedEvents = (
  events: readonly DiagnosticEvent[],
  { entries, oldest_included_event_at }: Pick<MissionHistoryExport, 'entries' | 'oldest_included_event_at'>,
  playerMission: string,
  { sessionId, now }: { readonly sessionId: string; readonly now: string },
): Selection => {
  const missions = new Set(entries.filter(({ kind }) => kind === 'PLAYER').map(({ id }) => id));
  if (playerMission) missions.add(playerMission);
  const included_from = oldest_included_event_at ?? now;
  const ofMission = events.filter(({ context }) => missions.has(textOrEmpty(context.mission_id)));
  const sessions = new Set([sessionId, ...ofMission.map(({ session_id }) => session_id)]);
  const isIncluded = ({ context, session_id, timestamp }: DiagnosticEvent): boolean =>
    typeof context.mission_id === 'string'
      ? missions.has(context.mission_id)
      : entries.length === 0 || sessions.has(session_id) || timestamp >= included_from;
  return { events: events.filter(isIncluded), included_from };
};

export const createDiagnosticHandlers = (services: DiagnosticExportServices) => {
  const { desktop, diagnostics, clock } = services;
  const { localDiagnostics, runtimeDiagnostics, missionDiagnosticHistory, simulatorState, aircraftAudit } = diagnostics;

  const createBundle = () => {
    runtimeDiagnostics.observeClock();
    const current = diagnostics.captureMissionDiagnosticState();
    const history = missionDiagnosticHistory.export(services.currentAccountScope());
    const logged = localDiagnostics.events();
    const now = new Date(clock.now()).toISOString();
    const { sessionId, droppedEvents: dropped_events } = localDiagnostics;
    const { events, included_from } = selectExportedEvents(logged, history, numberOrTextAsText(current.player?.id), {
      sessionId,
      now,
    });
    return {
      format_version: 1,
      generated_at: now,
      // `shell_version` stays empty, because the game has no window program of its own: it runs in the player's browser.
      app: { version: desktop.version, shell_version: '', platform: process.platform, os_version: release(), arch: process.arch },
      events,
      log_retention: {
        max_age_ms: DIAGNOSTIC_RETENTION_MS,
        max_files: DIAGNOSTIC_MAX_FILES,
        max_file_bytes: DIAGNOSTIC_MAX_BYTES,
        dropped_events,
        cleanup: 'on_record_or_export',
      },
      event_coverage: { oldest_available_at: logged[0]?.timestamp ?? null, included_from, bounded_rotation: true },
      mission_diagnostics: {
        generated_at: now,
        current,
        history,
        connection: {
          last_event: simulatorState.diagnosticConnectionState,
          telemetry_received_at: simulatorState.diagnosticTelemetryAt,
          ...runtimeDiagnostics.snapshot(),
        },
      },
    };
  };

  return {
    'diagnostics:record-flight': (record) => {
      const event = localDiagnostics.recordRenderer(record, runtimeDiagnostics.enrich);
      const mission = textOrEmpty(event?.context.mission_id);
      if (!event || !mission) return;
      const state = { ...event.context, reason: event.reason };
      missionDiagnosticHistory.record(services.currentAccountScope(), 'PLAYER', mission, event.event, state);
    },
    'diagnostics:record-failure': (source, error) =>
      localDiagnostics.record({ event: 'PAGE_PART_FAILED', context: { source, ...diagnosticErrorContext(error) } }),
    'diagnostics:export': async () => {
      try {
        // The content is collected before the dialog opens, so it lacks events that happen while the player chooses a file.
        const bytes = Buffer.from(JSON.stringify(createBundle(), null, 2));
        const name = `Wingloom-diagnostic-${new Date(clock.now()).toISOString().slice(0, 10)}.wldiag`;
        const filter = { name: 'Wingloom diagnostic', extension: 'wldiag', mediaType: 'application/json' };
        const outcome = await services.mainWindow()?.saveFile(name, filter, bytes);
        return { ok: outcome === 'saved', canceled: outcome === 'cancelled' };
      } catch (error) {
        console.error('[diagnostics] no file was saved', error);
        return { ok: false, canceled: false };
      }
    },
    'aircraft-audit:record': recordPageEvent(aircraftAudit),
  } satisfies Partial<PageCallHandlers>;
};
