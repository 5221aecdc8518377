/**
 * The first steps of the main process: they start the window. Its browser takes longer to start than all the rest of the program,
 * so the rest is loaded only after these steps, while the browser starts.
 */
import type { Desktop } from '../../desktop/desktop.ts';
import { normalizeEngineLocaleEnvironment } from './browserLocale.ts';
import { createInterfaceFileServer } from './interfaceFileServer.ts';
import { createMainWindow, focusExistingWindow, type MainWindow } from './mainWindow.ts';
import type { ProgramControls, ProgramEnvironment } from './runProgram.ts';
import { runSteps, type Step, type StepRunner } from './runStartAndEndSteps.ts';
import { showStartFailure } from './startFailure.ts';
import { applyUserDataOverride } from './userDataFolderOverride.ts';

interface StartEnvironment extends ProgramEnvironment {
  /** The command-line arguments. */
  readonly args: readonly string[];
  /** Runs a step. Tests pass a function of their own, to watch the steps, to replace them or to let them fail. */
  readonly runStep?: StepRunner;
}

/** Returns null when the program ends at once, because it is running already or can't start. */
export const startProgram = async (desktop: Desktop, environment: StartEnvironment): Promise<ProgramControls | null> => {
  const { runStep = ({ run }) => run() } = environment;
  const mainWindow = createMainWindow(desktop);
  try {
    if (!(await runSteps(listFirstSteps(desktop, environment, mainWindow), runStep))) return null;
    const { runProgram } = await import('./runProgram.ts');
    return await runProgram(desktop, mainWindow, environment, runStep);
  } catch (error) {
    await showStartFailure(desktop, error);
    desktop.exit(1);
    return null;
  }
};

const listFirstSteps = (desktop: Desktop, { args, env }: StartEnvironment, mainWindow: MainWindow): readonly Step[] => {
  let locale = desktop.locale;
  return [
    {
      name: 'take the single-instance lock',
      run: async () => {
        if (await desktop.takeSingleInstanceLock(() => void focusExistingWindow(mainWindow.current))) return undefined;
        console.log('[app] 이미 실행 중인 인스턴스가 있어 종료합니다');
        console.log('[app] The game is already running: its window comes to the front.');
        desktop.exit(0);
        return 'stop';
      },
    },
    { name: 'apply the user-data folder override', run: () => applyUserDataOverride(desktop, args) },
    {
      name: 'choose the language of the page engine',
      run: () => {
        locale = normalizeEngineLocaleEnvironment(env, desktop.locale);
      },
    },
    { name: 'start the window', run: () => mainWindow.startWindow(locale, createInterfaceFileServer(desktop, env)) },
  ];
};
