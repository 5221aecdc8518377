import { expect, test } from 'vitest';
import { loadPage, partly } from '../../state/testPage.ts';
import { t } from '../../texts/texts.ts';

test.each([
  ['that never reached the server says nothing about the amount', 0, 'ans_not_now'],
  ['that the server refuses was too high', 409, 'cp_loan_err'],
] as const)('a loan %s', async (_, status, text) => {
  await loadPage(null, { loanBorrow: async () => ({ ok: false, code: 'X', retryable: false, status }) });
  const { useAuthorityStore } = await import('../../state/statusStores.ts');
  useAuthorityStore.setState({ status: partly({ phase: 'READY' }) });
  const { handleLoan, useLoans } = await import('./loans.ts');
  await handleLoan(1000);
  expect(useLoans.getState().message).toMatchObject({ ok: false, text: t(text) });
});
