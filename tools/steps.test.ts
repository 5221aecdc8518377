import { spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, readdirSync, readFileSync, rmSync, utimesSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { pathToFileURL } from 'node:url';
import { expect, onTestFinished, test } from 'vitest';
import { explain } from './runStep.mjs';

const write = (file: string, text: string, mode = 0o644) => {
  mkdirSync(path.dirname(file), { recursive: true });
  writeFileSync(file, text, { mode });
};

/** A project that holds only its set-up. */
const createProject = () => {
  const home = mkdtempSync(path.join(tmpdir(), 'project-'));
  onTestFinished(() => rmSync(home, { recursive: true }));
  // Much of this is more than a letter to the one system's shell or the other's.
  const project = path.join(home, 'game 한 & 100% ^(!); $HOME');
  mkdirSync(path.join(project, 'tools'), { recursive: true });
  for (const name of readdirSync('tools').filter((file) => /\.[cm]js$/.test(file)))
    cpSync(path.join('tools', name), path.join(project, 'tools', name));
  return project;
};
const load = (project: string, name: string) => import(pathToFileURL(path.join(project, 'tools', name)).href);

test('a build is due until it has come to its end, and again when other sources come, however old they are', async () => {
  const project = createProject();
  const source = path.join(project, 'main/main.ts');
  write(path.join(project, 'package-lock.json'), '{}');
  write(source, '');
  const { build } = await load(project, 'steps.mjs');
  const step = build('Building', 'dist/main/main.js', ['main']);
  expect(step.isDue()).toBe(true);
  write(path.join(project, 'dist/main/main.js'), 'the first half');
  expect(step.isDue()).toBe(true);
  step.noteDone();
  expect(step.isDue()).toBe(false);
  utimesSync(source, 1, 1);
  expect(step.isDue()).toBe(true);
});

test('a step runs with the same Node.js in any folder, and whatever else is called so', async () => {
  const project = createProject();
  write(path.join(project, 'tools/greet.mjs'), 'console.log(process.execPath, process.argv[2])');
  const { run } = await load(project, 'runStep.mjs');
  const outcome = await run({ command: ['tools/greet.mjs', '$HOME & %TEMP%'], env: { PATH: '' } });
  expect(outcome).toMatchObject({ isDone: true, output: `${process.execPath} $HOME & %TEMP%\n` });
});

test('what a builder imports is found however far away it is, but for types', async () => {
  const project = createProject();
  write(
    path.join(project, 'tools/data/build.ts'),
    "import {\n  items,\n} from '../items.ts';\nimport type { Item } from '../item.ts';",
  );
  write(path.join(project, 'tools/items.ts'), "export * from '../rules/kinds.ts';\r\nimport '../gone.ts';\r\n");
  write(path.join(project, 'rules/kinds.ts'), "import { items } from '../tools/items.ts';");
  const { withImports } = await load(project, 'steps.mjs');
  const found = ['tools/data/build.ts', 'tools/items.ts', 'rules/kinds.ts', 'gone.ts'];
  expect([...withImports('tools/data/build.ts')]).toEqual(found);
});

test.skipIf(process.platform === 'win32')('packages that were not written whole are installed again', () => {
  const project = createProject();
  const packages = {
    '': {},
    'node_modules/one': { version: '1.0.0' },
    'node_modules/other': { version: '1.0.0', optional: true, os: ['plan9'] },
  };
  write(path.join(project, 'package-lock.json'), JSON.stringify({ packages }));
  write(path.join(project, 'tools/greet.mjs'), "console.log('Hello', process.argv[2]);");
  const bin = path.join(project, '../bin');
  const start = (told: string) => {
    const answer = JSON.stringify({ packages: { 'node_modules/one': { version: '1.0.0' } } });
    const work = `mkdir -p node_modules && echo '${answer}' > node_modules/.package-lock.json && echo '${told}'`;
    write(path.join(bin, 'npm'), `#!/bin/sh\n${work}`, 0o755);
    const env = { ...process.env, PATH: `${bin}:${process.env.PATH}` };
    return spawnSync(process.execPath, ['tools/start.mjs', 'tools/greet.mjs', 'you'], { cwd: project, encoding: 'utf8', env });
  };
  const full = start('npm warn tar TAR_ENTRY_ERROR ENOSPC: no space left on device, write');
  expect(full.status).toBe(1);
  expect(full.stdout).toMatch(/The disk is full\.[^\n]*\n$/);
  expect(start('added 1 package')).toMatchObject({
    status: 0,
    stdout: expect.stringMatching(/^Installing packages .*\nHello you\n$/),
  });
  rmSync(path.join(bin, 'npm'));
  expect(start('')).toMatchObject({ status: 0, stdout: 'Hello you\n' });
});

test('every command begins with what installs the packages: alone, the player may have too old a Node.js for it', () => {
  const { scripts } = JSON.parse(readFileSync('package.json', 'utf8'));
  for (const command of Object.values(scripts)) expect(command).toMatch(/^node tools\/start\.mjs\b/);
});

test.each([
  ['npm error code EAI_AGAIN\nnpm error request to https://registry.npmjs.org/ws failed', 'internet'],
  ['npm warn cleanup [Error: EPERM: operation not permitted, rmdir]\nnpm error code ECONNRESET', 'internet'],
  ['npm error Exit handler never called!\nnpm error This is an error with npm itself.', 'internet'],
  ["E: Failed to fetch http://deb.debian.org/x  Temporary failure resolving 'deb.debian.org'", 'internet'],
  [
    'npm ERR! code SELF_SIGNED_CERT_IN_CHAIN\nnpm ERR! request to https://registry.npmjs.org/ws failed',
    'virus scanner or a company',
  ],
  ['npm ERR! code EBUSY\nnpm ERR! EBUSY: resource busy or locked, unlink better_sqlite3.node', 'another program'],
  ["npm error code ENOENT\nnpm error enoent ENOENT: no such file or directory, mkdir '/game/node_modules'", 'another program'],
  ['npm warn tar TAR_ENTRY_ERROR ENOSPC: no space left on device\nnpm error code ENOENT', 'disk is full'],
  ["npm warn tar TAR_ENTRY_ERROR ENOENT: no such file or directory, open 'ws/index.js'\nadded 100 packages", 'Another start'],
  ['error: something that nobody has foreseen', undefined],
])('%s: the last line says what it is', (output, reason) => {
  const all = ['internet', 'another program', 'disk is full', 'Another start', 'virus scanner or a company'];
  expect(all.filter((one) => explain(output).includes(one))).toEqual(reason ? [reason] : []);
});
