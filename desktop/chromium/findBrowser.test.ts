import { expect, test } from 'vitest';
import { listBrowsers } from './findBrowser.ts';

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
] as const)('on $platform, the browser $found is chosen from $installed', ({ platform, environment, installed, found }) => {
  expect(listBrowsers(platform, environment, (file) => (installed as readonly string[]).includes(file))[0]).toBe(found);
});

test('a missing browser and a wrong CHROME_PATH lead to different errors', () => {
  expect(() => listBrowsers('linux', { PATH: '/usr/bin' }, () => false)).toThrow('BROWSER_MISSING');
  expect(() => listBrowsers('linux', { CHROME_PATH: '/gone' }, (file) => file !== '/gone')).toThrow('CHROME_PATH_WRONG');
});
