/** What the browser is told at its start, so that the player sees a game and no browser. */
import type { Size } from '../desktop.ts';
import { frontDoor, pageOrigin } from '../page/origin.ts';
import { firstAddress, type Machine } from './machine.ts';
import { highestTitleBar } from './screens.ts';

export interface BrowserLook {
  readonly title: string;
  readonly size: Size;
  readonly locale: string;
  readonly headless: boolean;
  /** Lets a test attach to the page, at the port in the profile's file DevToolsActivePort. */
  readonly debuggingPort: boolean;
  /** The page's server: the page has the same address whatever port that got. */
  readonly serverPort: number;
  /** The browser remembers no place for the window. */
  readonly isFirst?: boolean;
}

const quiet = [
  '--no-first-run',
  '--no-default-browser-check',
  // Without it a bar warns of the rule that resolves the page's address.
  '--test-type',
  '--hide-crash-restore-bubble',
  // Swiping and pinching on a touchpad.
  '--overscroll-history-navigation=0',
  '--disable-pinch',
  // No question for the password of the system's key ring.
  '--password-store=basic',
  '--use-mock-keychain',
  '--disable-extensions',
  '--disable-sync',
  '--disable-component-update',
  '--disable-background-networking',
  '--disable-breakpad',
  // The page comes from this computer. A proxy would not know it, and looking for one takes time.
  '--no-proxy-server',
  // Nothing runs on once the window is closed.
  '--disable-background-mode',
  // On Windows the browser else starts itself anew, always for an administrator and Edge at times, without the pipes to us.
  '--do-not-de-elevate',
  '--edge-skip-compat-layer-relaunch',
  // The window is dark before its first paint too.
  '--force-dark-mode',
];

/** The game goes on behind the simulator, where the browser paints nothing of it, and is heard before the first click. */
const awake = [
  '--disable-background-timer-throttling',
  '--disable-renderer-backgrounding',
  '--autoplay-policy=no-user-gesture-required',
];

const disabledFeatures = [
  // It would look for the game's server on another port first.
  'HttpsUpgrades',
  'IntensiveWakeUpThrottling',
  'Translate',
  // The keyboard's media keys belong to the player's music.
  'HardwareMediaKeyHandling',
  'MediaSessionService',
  // Edge asks for an account, or takes that of Windows and says so, and offers its services beside selected text.
  'msForceBrowserSignIn',
  'msImplicitSignin',
  'msWebOOUI',
  // It stays in memory after its window has closed.
  'msEdgeStartupBoost',
];

/** On most screens. Nobody knows the player's before the browser runs. */
const middle = ({ width, height }: Size): string =>
  `${Math.round((1920 - width) / 2)},${Math.round((1080 - height + highestTitleBar) / 2)}`;

const choosePosition = ({ isFirst, size }: BrowserLook, { canHideWindow }: Machine): string[] => {
  // Out of sight until the first page is painted: before that it is grey, and named after its address.
  if (canHideWindow) return ['--window-position=-10000,-10000'];
  return isFirst ? [`--window-position=${middle(size)}`] : [];
};

export const browserFlags = (look: BrowserLook, profile: string, machine: Machine): string[] => [
  ...quiet,
  ...awake,
  `--disable-features=${disabledFeatures}`,
  `--app=${firstAddress}`,
  `--class=${look.title}`,
  `--user-data-dir=${profile}`,
  `--window-size=${look.size.width},${look.size.height}`,
  ...choosePosition(look, machine),
  `--lang=${look.locale}`,
  `--accept-lang=${look.locale}`,
  '--remote-debugging-pipe',
  `--host-resolver-rules=${[frontDoor, pageOrigin].map((url) => `MAP ${new URL(url).host}:80 127.0.0.1:${look.serverPort}`)}`,
  ...(look.debuggingPort ? ['--remote-debugging-port=0'] : []),
  ...(look.headless ? ['--headless=new', '--screen-info={1920x1080}'] : []),
  // The browser's own sandbox refuses to work for the administrator.
  ...(machine.isRoot ? ['--no-sandbox'] : []),
  // Else there are no maps where the card is missing, or is one that the browser won't use.
  ...(machine.systemDraws ? [] : ['--enable-unsafe-swiftshader']),
];
