import { expect, test, vi } from 'vitest';
import { loadPage } from '../../state/testPage.ts';

test('of two steps that were left over, the one that ends in another way while the first is done is not told as done late', async () => {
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
  const { useLateNews } = await import('../../state/lateNews.ts');
  followLateAnswers();
  remind();
  await vi.waitFor(() => expect(open).toEqual([]));
  await new Promise(setImmediate);
  expect(useLateNews.getState().news).toHaveLength(1);
});
