import { existsSync, readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { findFolderFaults } from './folderRules.ts';

test.each([
  ['rules/reward.ts', "import { clamp } from './clamp.ts';", true],
  ['rules/reward.ts', "import type { Size } from '../desktop/desktop.ts';", false],
  ['rules/reward.ts', "import { readFileSync } from 'node:fs';", false],
  ['rules/reward.test.ts', "import { test } from 'vitest';", true],
  ['renderer/map/Map.tsx', "import type { BridgeObjects } from '../../bridge/pageApis.ts';", true],
  ['renderer/map/Map.tsx', "import {\n  laterBridgeObjects,\n} from '../../bridge/pageApis.ts';", false],
  ['renderer/map/Map.tsx', 'const place: Place = JSON.parse(text);', false],
  ['renderer/map/Map.tsx', 'if (!document.hidden) draw();', false],
  ['renderer/map/Map.tsx', 'const timer = setInterval(draw, 250);', false],
  [
    'renderer/map/Map.tsx',
    "import { isWindowVisible } from '../attention.ts';\nsetInterval(() => isWindowVisible() && draw());",
    true,
  ],
  ['renderer/map/Map.tsx', 'const [open, setOpen] = useState<{ about: string; aircraft: OwnedAircraft } | null>(null);', false],
  ['renderer/map/Map.tsx', 'const [shown] = useState(aircraft);', false],
  ['renderer/map/Map.tsx', 'const [mails] = useState<readonly EmailRow[] | null>(null);', true],
  ['renderer/map/openOffer.ts', 'interface Open {\n  readonly offer: MissionOffer | null;\n}\ncreate<Open>(() => none);', false],
  ['renderer/map/openOffer.ts', 'interface Open {\n  readonly offerId: string | null;\n}\ncreate<Open>(() => none);', true],
  ['renderer/map/Code.tsx', 'onChange={({ target }) => setInput(target.value.toUpperCase())}', false],
  ['renderer/map/wishOutcomes.ts', 'const timer = setInterval(ask, 250);', true],
  ['bridge/publishPageApis.ts', "export type { PageMessages } from '../desktop/page/mainProcessClient.ts';", true],
  ['bridge/publishPageApis.ts', "export * from '../desktop/desktop.ts';", false],
  ['main/serverLink/call.ts', "const world = await import('../../gameServer/sharedWorldState.ts');", false],
  ['main/serverLink/call.test.ts', "import { world } from '../../gameServer/sharedWorldState.ts';", true],
  ['desktop/window.ts', "import '../main/main.ts';", false],
  ['tools/build.ts', "import '../main/main.ts';", true],
  ['tools/build.ts', 'await rm(folder, { recursive: true, maxRetries: 9 });', false],
  ['main/fleet/ferry.ts', "import { createMirror } from '../mirror/mirror.ts';", true],
  ['main/mirror/mirror.ts', "import { ferry } from '../fleet/ferry.ts';", false],
  ['main/fleet/ferry.ts', "import { sell } from '../market/sell.ts';", false],
  ['main/mirror/mirror.test.ts', "import { ferry } from '../fleet/ferry.ts';", true],
  ['main/clock.ts', "import { ferry } from './fleet/ferry.ts';", false],
  ['main/main.ts', "import { run } from './shell/run.ts';", true],
  ['main/fleet/ferry.ts', 'const move = { ...{ from, to }, pilot };', false],
  ['main/fleet/ferry.ts', 'const move = { ...place, ...(pilot && { pilot }) };', true],
  ['main/serverLink/commonRoutes.ts', '', true],
  ['main/serverLink/textUtils.ts', '', false],
  ['main/utils/text.ts', '', false],
  ['renderer/helpers.tsx', '', false],
])('the folder rules are applied to the file %s with the source code "%s" (allowed: %s)', (file, source, allowed) => {
  expect(findFolderFaults(file, source)).toHaveLength(allowed ? 0 : 1);
});

test('every file of the project keeps to the folder rules', () => {
  const folders = [
    'rules',
    'reference',
    'bridge',
    'desktop',
    'main',
    'renderer',
    'gameServer',
    'simulatedFlight',
    'tools',
    'e2e',
  ];
  const files = folders.filter(existsSync).flatMap((folder) =>
    readdirSync(folder, { recursive: true, encoding: 'utf8' })
      .filter((file) => /\.(m?js|tsx?)$/.test(file))
      .map((file) => path.posix.join(folder, file.replaceAll(path.sep, '/')))
      // This file is left out, because its cases break the rules on purpose.
      .filter((file) => file !== 'tools/folderRules.test.ts'),
  );
  expect(files).toContain('tools/folderRules.ts');
  expect(files.flatMap((file) => findFolderFaults(file, readFileSync(file, 'utf8')))).toEqual([]);
});
