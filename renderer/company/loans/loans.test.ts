import { expect, test } from 'vitest';
import { loadPage, partly } from '../../state/testPage.ts';
import { t } from '../../texts/texts.ts';

test.each([
  ['the request never reached the server', 0, 'ans_not_now'],
  ['the server refused the loan', 409, 'cp_loan_err'],
] as const)('the error "over limit" is shown only if the server has refused the loan (%s)', async (_, status, text) => {
  await loadPage(null, { loanBorrow: async () => ({ ok: false, code: 'X', retryable: false, status }) });
  const { useAuthorityStore } = await import('../../state/statusStores.ts');
  useAuthorityStore.setState({ status: partly({ phase: 'READY' }) });
  const { handleLoan, useLoans } = await import('./loans.ts');
  await handleLoan(1000);
  expect(useLoans.getState().message).toMatchObject({ ok: false, text: t(text) });
});
