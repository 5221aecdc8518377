import { expect, test, vi } from 'vitest';
import { loadPage } from '../../state/testStoresFilledFromSave.ts';

test("if a wish's next step is cancelled before the page carries it out, the player isn't told that the step is done", async () => {
  const openStep = (requestId: string) => ({
    requestId,
    endpoint: '/v1/aircraft/renew-lease',
    next: { kind: 'DISPATCH', aircraft: 'sold' },
  });
  let open = [openStep('first'), openStep('second')];
  let remind = (): unknown => undefined;
  await loadPage(null, {
    nextSteps: async () => open,
    endNextSteps: async () => {
      open = [];
    },
    onNextSteps: (listener) => {
      remind = listener as typeof remind;
    },
  });
  const { followLateAnswers } = await import('./lateAnswers.ts');
  const { useWishOutcomes } = await import('../../state/wishOutcomes.ts');
  followLateAnswers();
  remind();
  await vi.waitFor(() => expect(open).toEqual([]));
  await new Promise(setImmediate);
  expect(useWishOutcomes.getState().news).toHaveLength(1);
});
