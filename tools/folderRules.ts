/**
 * The rules on which folders may import each other, how files are named, and what the page must not do. `folderRules.test.ts`
 * checks every file of the project.
 */
import path from 'node:path';

interface Allowed {
  readonly folders: readonly string[];
  /** Folders whose types may be imported, but nothing that runs. */
  readonly types?: readonly string[];
  readonly packages?: false;
  /** Folders that tests may import, too. */
  readonly tests?: readonly string[];
}

// Folders that aren't named here, such as tools/, may import anything.
const allowedFor: Readonly<Record<string, Allowed>> = {
  rules: { folders: [], packages: false },
  reference: { folders: ['rules'] },
  bridge: { folders: ['rules', 'desktop/page'] },
  desktop: { folders: [] },
  main: { folders: ['rules', 'reference', 'bridge', 'desktop'] },
  // The page's tests can import more folders, because some of them run the page together with the main process.
  renderer: { folders: ['rules'], types: ['bridge'], tests: ['bridge', 'desktop', 'main', 'reference'] },
  gameServer: { folders: ['rules', 'reference'] },
  simulatedFlight: { folders: ['rules', 'reference'] },
  e2e: { folders: ['desktop'] },
};
const allowedForTests = ['gameServer', 'simulatedFlight'];

/**
 * The folders of the main process and of the page, in layers or "floors", the lowest first. A folder may import only from the
 * floors below its own. A new folder needs a place here. Files that are in none of these folders may be imported by all.
 */
const floors: Readonly<Record<string, readonly (readonly string[])[]>> = {
  main: [
    ['reference', 'save'],
    ['diagnostics'],
    ['services', 'simulator'],
    ['serverLink'],
    ['mirror', 'updater'],
    ['autonomous', 'company', 'flight', 'staff'],
    ['fleet', 'market', 'serverShutdown'],
    ['sync'],
    ['shell'],
  ],
  renderer: [
    ['data', 'fonts', 'texts', 'time'],
    ['looks'],
    ['state'],
    ['dashboard', 'eventLog', 'widgets'],
    ['airport', 'characters', 'mail', 'weather'],
    ['captain', 'sound', 'tutorial'],
    ['flight', 'map', 'market', 'recruitment'],
    ['checkRide', 'hangar', 'header', 'home', 'offers'],
    ['contracts', 'staff'],
    ['company'],
    ['profile', 'settlement'],
    ['autonomous', 'notices'],
    ['mission'],
    ['shell'],
  ],
};
/** These files start the main process and the page, so they may import from every floor. */
const entries = ['main/main.ts', 'renderer/start.ts'];

const emptyName = /^(?:[^.]*(?:utils?|helpers?)|common)(?:\.|$)/i;
/** Whether a file is a test, or contains code that several tests share, such as `testFlight.ts`. */
const isTest = (file: string): boolean => /\.test\.tsx?$|(^|\/)test[A-Z]\w*\.tsx?$/.test(file);

/** Returns the faults of one file. Its path is relative to the project folder, with slashes. */
export const findFolderFaults = (file: string, source: string): string[] => {
  const faults = file.split('/').some((name) => emptyName.test(name)) ? [`${file}: name it for its subject`] : [];
  // With `maxRetries`, Node.js takes hours to delete a folder when Windows still holds one of its files.
  if (/\brecursive: true,[^}]*\bmaxRetries\b/.test(source)) faults.push(`${file}: delete folders with removeFolder`);
  const folder = file.split('/')[0] ?? '';
  const allowed = allowedFor[folder];
  if (!allowed) return faults;
  if (/\.\.\.\(?\{|\.\.\.\(\[/.test(source)) faults.push(`${file}: write out what is spread only to group it`);

  // `JSON.parse` doesn't check which fields are there, and a screen would crash on a missing one.
  if (folder === 'renderer' && !isTest(file) && source.includes('JSON.parse('))
    faults.push(`${file}: read JSON with parseAndCheckJson`);
  // A page that keeps drawing while nobody looks at it lowers the simulator's frame rate.
  const asksItself = /\bdocument\.(?:hidden|hasFocus|visibilityState)|'visibilitychange'/.test(source);
  const drawsUnasked = file.endsWith('.tsx') && source.includes('setInterval(') && !source.includes('/attention.ts');
  if (folder === 'renderer' && !isTest(file) && file !== 'renderer/attention.ts' && (asksItself || drawsUnasked))
    faults.push(`${file}: ask attention.ts whether anybody looks`);

  // Text must not be changed while the player types: an input method, such as that for Korean, would double the letters that it
  // is still composing.
  if (folder === 'renderer' && /\bset\w*\([\w.]+\.to(?:Upper|Lower)Case\(/.test(source))
    faults.push(`${file}: keep what is typed as it is, and read it with toCapitalLetters`);

  if (folder === 'renderer' && !isTest(file) && keepsRecord(source))
    faults.push(`${file}: keep the id of what is open, and ask the stores for the rest`);

  const folders = [folder, ...allowed.folders, ...(isTest(file) ? [...allowedForTests, ...(allowed.tests ?? [])] : [])];
  for (const { target, typeOnly } of readImports(source)) {
    const permitted = target.startsWith('.')
      ? isInside(path.posix.join(path.posix.dirname(file), target), typeOnly ? [...folders, ...(allowed.types ?? [])] : folders)
      : allowed.packages !== false || isTest(file);
    if (!permitted) faults.push(`${file}: may not import ${target}`);
    else if (isUphill(file, target)) faults.push(`${file}: may not import ${target}, see \`floors\` in tools/folderRules.ts`);
  }
  return faults;
};

/** Records that change while the player looks at them. A copy in a screen's state would still show the old values. */
const changing = '(?:OwnedAircraft|HiredEmployee|AiMissionRow|MissionCandidate|MissionOffer|CompetitiveContract|EmailRow|Coupon)';
/** Finds a single record in `useState`. Lists are allowed, because they are always read again as a whole. */
const inState = new RegExp(
  `\\buseState(?:<[^()]*\\b${changing}\\b(?!\\[\\])|\\((?:shown|aircraft|employee|offer|contract|mail|coupon)\\))`,
);
const inStore = new RegExp(`^  readonly \\w+\\??: ${changing}(?: \\| \\w+)*;`, 'm');

const keepsRecord = (source: string): boolean =>
  inState.test(source) || (/\bcreate(?:OfMission)?</.test(source) && inStore.test(source));

const isUphill = (file: string, target: string): boolean => {
  if (!target.startsWith('.') || isTest(file) || entries.includes(file)) return false;
  const [root = '', folder] = path.posix.dirname(file).split('/');
  const [targetRoot, targetFolder] = path.posix.join(path.posix.dirname(file), path.posix.dirname(target)).split('/');
  const order = floors[root];
  if (!order || targetRoot !== root || targetFolder === folder || targetFolder === undefined) return false;
  const floorOf = (name: string | undefined): number => order.findIndex((floor) => floor.includes(name ?? ''));
  return floorOf(targetFolder) < 0 || floorOf(targetFolder) >= floorOf(folder);
};

const isInside = (file: string, folders: readonly string[]): boolean => folders.some((folder) => file.startsWith(`${folder}/`));

const importPattern = /\b(?:import|export)\s+(type\s)?(?:[^'"]*?\sfrom\s+)?'([^']+)'|\bimport\(\s*'([^']+)'/g;

const readImports = (source: string): { target: string; typeOnly: boolean }[] =>
  [...source.matchAll(importPattern)].map(([, type, target, loaded]) => ({
    target: target ?? loaded ?? '',
    typeOnly: type !== undefined,
  }));
