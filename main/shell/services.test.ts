import { expect, test, vi } from 'vitest';
import { createSimulatedDesktop } from '../../desktop/simulated/simulatedDesktop.ts';
import { systemClock } from '../clock.ts';
import { createConnectionServices } from './connectionServices.ts';
import { createLocalServices } from './localServices.ts';
import { createMainWindow } from './mainWindow.ts';

// Many functions get several services in one object, such as `{ ...shared, ...gameServer }`. Of two members with the same name,
// that object would only have the later one.
test('no two services have a member with the same name, except `handlers`', () => {
  const desktop = createSimulatedDesktop();
  const surroundings = {
    desktop,
    mainWindow: createMainWindow(desktop),
    env: {},
    clock: systemClock,
    quit: vi.fn(),
    quitAndInstall: vi.fn(),
    getShutdownCoordinator: vi.fn(),
  };
  const local = createLocalServices(surroundings);
  const { authStorage: _neverJoined, ...services } = { ...local, ...createConnectionServices(surroundings, local) };
  desktop.machine.remove();

  const names = Object.values(services)
    .flatMap((service) => Object.keys(service))
    .filter((name) => name !== 'handlers');
  expect(names.filter((name, place) => names.indexOf(name) < place)).toEqual([]);
});
