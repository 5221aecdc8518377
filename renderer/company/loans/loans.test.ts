import { expect, test } from 'vitest';
import { castPartialObject, loadPage } from '../../state/testStoresFilledFromSave.ts';
import { t } from '../../texts/texts.ts';

test.each([
  ['the request never reached the server', 0, 'ans_not_now'],
  ['the server refused the loan', 409, 'cp_loan_err'],
] as const)('the error "over limit" is shown only if the server has refused the loan (%s)', async (_, status, text) => {
  await loadPage(null, { loanBorrow: async () => ({ ok: false, code: 'X', retryable: false, status }) });
  const { useAuthorityStore } = await import('../../state/serverAndSimulatorStatus.ts');
  useAuthorityStore.setState({ status: castPartialObject({ phase: 'READY' }) });
  const { handleLoan, useLoanDialog } = await import('./loans.ts');
  await handleLoan(1000);
  expect(useLoanDialog.getState().message).toMatchObject({ ok: false, text: t(text) });
});
