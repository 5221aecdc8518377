/** Connects the window with the services: what its page can call and load, and what happens when the player closes it. */
import { readFileSync } from 'node:fs';
import path from 'node:path';
import type { PageCallHandlers } from '../../bridge/pageApis.ts';
import type { WindowContents } from '../../desktop/desktop.ts';
import { developerCallHandlers } from '../diagnostics/developerCalls.ts';
import { createDiagnosticHandlers } from '../diagnostics/diagnosticExport.ts';
import { createPlaytestBotNotesHandlers } from '../diagnostics/notesWrittenByPlaytestBot.ts';
import { registerHandlers } from '../handlers.ts';
import { joinIntoOneObject } from '../joinIntoOneObject.ts';
import { createReferenceHandlers } from '../reference/handlers.ts';
import { readSaveSummary } from '../save/saveSummary.ts';
import type { CompanyServices } from './companyServices.ts';
import type { ConnectionServices } from './connectionServices.ts';
import { createExternalLinkHandlers } from './externalLinks.ts';
import type { LocalServices, ServiceSurroundings } from './localServices.ts';
import { createDesktopShareHandlers } from './publishOrSaveEmployeePicture.ts';
import { createUrlSchemes } from './urlSchemes.ts';

export const createWindowContents = (
  { desktop, env, mainWindow, quit, getShutdownCoordinator }: ServiceSurroundings,
  { shared, ownership, missionCheckpoint, aircraftRecognition, addresses, tileCache }: LocalServices,
  { signIn, gameServer, serverShutdown, liveEvents, cloud, updater, simulatorLink }: ConnectionServices,
  company: CompanyServices,
): WindowContents => {
  const { application } = desktop.folders;
  const links = createExternalLinkHandlers(desktop, addresses.route);
  const window = { desktop, mainWindow: () => mainWindow.current };

  const handlers: PageCallHandlers = {
    'app:reload': () => mainWindow.current?.reload(),
    // Every page makes this call first, so it shows that a new page is loading.
    'app:get-version-sync': () => {
      gameServer.onPageLoading();
      return desktop.version;
    },
    'app:quit': () => quit(),
    'app:mission-checkpoint-complete': missionCheckpoint.complete,
    'window:resize': (width, height) => mainWindow.resize({ width, height }),
    'save:get-summary': () => readSaveSummary(shared.save, shared.reference),
    'update:get-state': updater.getState,
    'update:check': updater.check,
    'update:download': updater.download,
    'update:install': updater.install,
    ...joinIntoOneObject(
      links,
      createDesktopShareHandlers({ ...window, ...addresses }),
      createReferenceHandlers(shared.reference),
      createPlaytestBotNotesHandlers({ packaged: desktop.packaged, env, application }),
      developerCallHandlers,
      createDiagnosticHandlers({ ...shared, ...ownership, ...window }),
      shared.mailbox.handlers,
      aircraftRecognition.handlers,
      signIn.handlers,
      gameServer.handlers,
      serverShutdown.handlers,
      liveEvents.handlers,
      cloud.handlers,
      simulatorLink.handlers,
      company.handlers,
    ),
  };

  return {
    bridgeScript: readFileSync(path.join(application, 'dist', 'main', 'bridge.js'), 'utf8'),
    schemes: createUrlSchemes({ ...addresses, tileCache }),
    onCall: registerHandlers(handlers, shared),
    onCloseRequested: () => {
      mainWindow.captureWindowState();
      quit();
    },
    onClosed: () => {
      simulatorLink.disconnect();
      // If the program is already shutting down, the code that has requested the shutdown also ends the program.
      if (getShutdownCoordinator().phase === 'idle') quit();
    },
    // A link that asks for a new window is opened in the player's usual browser. An address that isn't allowed is ignored.
    onNewWindowRefused: (url) => void links['shell:open-external'](url).catch(() => undefined),
  };
};
