/**
 * The first steps of the main process. Only what they need is loaded before the window is on its way: the
 * browser takes longer to start than all the rest, which is loaded meanwhile.
 */
import type { Desktop } from '../../desktop/desktop.ts';
import { normalizeEngineLocaleEnvironment } from './engineLocale.ts';
import { createInterfaceFiles } from './interfaceFiles.ts';
import { createMainWindow, focusExistingWindow, type MainWindow } from './mainWindow.ts';
import type { Program, Surroundings } from './runProgram.ts';
import { tellStartFailure } from './startFailure.ts';
import { type RunStep, runSteps, type Step } from './steps.ts';
import { applyUserDataOverride } from './userDataOverride.ts';

interface FirstSurroundings extends Surroundings {
  /** The words of the command line. */
  readonly args: readonly string[];
  /** Tests watch, replace or fail single steps here. */
  readonly runStep?: RunStep;
}

/** Gives null when the program ends at once: it runs already, or it can't start. */
export const startProgram = async (desktop: Desktop, surroundings: FirstSurroundings): Promise<Program | null> => {
  const { runStep = ({ run }) => run() } = surroundings;
  const mainWindow = createMainWindow(desktop);
  try {
    if (!(await runSteps(listFirstSteps(desktop, surroundings, mainWindow), runStep))) return null;
    const { runProgram } = await import('./runProgram.ts');
    return await runProgram(desktop, mainWindow, surroundings, runStep);
  } catch (error) {
    await tellStartFailure(desktop, error);
    desktop.exit(1);
    return null;
  }
};

const listFirstSteps = (desktop: Desktop, { args, env }: FirstSurroundings, mainWindow: MainWindow): readonly Step[] => {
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
    { name: 'start the window', run: () => mainWindow.startWindow(locale, createInterfaceFiles(desktop, env)) },
  ];
};
