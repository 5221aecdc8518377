import type { ServerRequest } from '../../../rules/records/server/calls.ts';
import { Dialog } from '../../shell/Dialog.tsx';
import { t } from '../../texts/texts.ts';

export type NameChangeTarget = ServerRequest<'POST /v1/account/rename'>['target'];

interface Props {
  readonly target: NameChangeTarget;
  readonly onClose: () => void;
}

/** The player buys a new name for himself or his company. */
export const NameChangeModal = ({ target, onClose }: Props) => (
  <Dialog label={t(target === 'nickname' ? 'rename_pilot_title' : 'rename_company_title')} onDismiss={onClose}>
    <footer>
      <button type="button" className="quiet" onClick={onClose}>
        {t('common_cancel')}
      </button>
    </footer>
  </Dialog>
);
