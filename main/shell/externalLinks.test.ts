import { expect, test } from 'vitest';
import { createExternalLinkHandlers } from './externalLinks.ts';
import { findWebServiceAddresses } from './webServiceAddresses.ts';

test("only web addresses are opened in the player's browser", async () => {
  const opened: string[] = [];
  const links = createExternalLinkHandlers(
    { openExternal: async (url) => void opened.push(url) },
    findWebServiceAddresses(false, {}).route,
  );

  await links['shell:open-external']('https://example.com/dispatch?id=1');
  for (const refused of ['file:///C:/Windows/System32/calc.exe', 'ms-settings:', 'javascript:alert(1)', 'calc.exe', '']) {
    await expect(links['shell:open-external'](refused), refused).rejects.toThrow();
  }

  expect(opened).toEqual(['https://example.com/dispatch?id=1']);
});
