/** What the browser has to know of this computer. */
import { frontDoor, pageOrigin } from '../page/origin.ts';

export interface Machine {
  /** The program runs as its administrator. */
  readonly isRoot: boolean;
  /** Where no graphics card can be used, the system draws in its place. */
  readonly systemDraws: boolean;
  /** Windows stay where they are put. On Linux their manager would bring this one back to the screen. */
  readonly canHideWindow: boolean;
}

const onLinux = process.platform === 'linux';

export const machine: Machine = {
  isRoot: process.getuid?.() === 0,
  systemDraws: !onLinux,
  canHideWindow: !onLinux,
};

/**
 * A window that is seen from the start is called after it. Elsewhere the page's own will do: a computer that insists on
 * encrypted pages makes an exception only for such a name.
 */
export const firstAddress = machine.canHideWindow ? `${pageOrigin}/` : frontDoor;
