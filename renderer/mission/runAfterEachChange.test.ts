import { expect, test, vi } from 'vitest';
import { loadPage } from '../state/testStoresFilledFromSave.ts';

test('a step that stores a new value each time doesn’t make the page hang', async () => {
  await loadPage(null);
  const { useSimConnectStore } = await import('../state/simConnectStore.ts');
  const { runAfterEachChange } = await import('./runAfterEachChange.ts');
  const complain = vi.spyOn(console, 'error').mockReturnValue();
  const next = vi.fn();
  runAfterEachChange([() => useSimConnectStore.setState({}), next])();
  expect(next).toHaveBeenCalled();
  expect(complain).toHaveBeenCalledOnce();
});
