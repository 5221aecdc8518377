import { expect, test } from 'vitest';
import { chooseBrowser } from './findBrowser.ts';

const edge = 'C:\\Program Files (x86)\\Microsoft\\Edge\\Application\\msedge.exe';
const chrome = 'C:\\Program Files\\Google\\Chrome\\Application\\chrome.exe';
const windows = { 'ProgramFiles(x86)': 'C:\\Program Files (x86)', ProgramFiles: 'C:\\Program Files' };

test.each([
  { platform: 'win32', environment: windows, installed: [chrome, edge], found: edge },
  { platform: 'win32', environment: windows, installed: [chrome], found: chrome },
  {
    platform: 'linux',
    environment: { PATH: '/snap/bin:/opt/bin' },
    installed: ['/snap/bin/chromium', '/opt/bin/chromium'],
    found: '/opt/bin/chromium',
  },
  { platform: 'linux', environment: {}, installed: ['/usr/bin/chromium'], found: '/usr/bin/chromium' },
  {
    platform: 'linux',
    environment: { CHROME_PATH: '/home/me/browser' },
    installed: ['/usr/bin/chromium', '/home/me/browser'],
    found: '/home/me/browser',
  },
] as const)('$platform with $installed shows its window in $found', ({ platform, environment, installed, found }) => {
  expect(chooseBrowser(platform, environment, (file) => (installed as readonly string[]).includes(file))).toBe(found);
});

test('a player without a browser reads what to install', () => {
  expect(() => chooseBrowser('linux', { PATH: '/usr/bin' }, () => false)).toThrow('please install');
  expect(() => chooseBrowser('linux', { CHROME_PATH: '/gone' }, (file) => file !== '/gone')).toThrow('CHROME_PATH');
});
