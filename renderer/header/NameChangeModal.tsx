import { useEffect, useId, useRef } from 'react';
import {
  countCharacters,
  MAX_NAME_LENGTH,
  NAME_CHANGE_COST,
  type NameChangeTarget,
} from '../../rules/playerAndCompanyNameChange.ts';
import { sanitiseName } from '../../rules/sanitiseName.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { dollars } from '../texts/amounts.ts';
import { fill, t } from '../texts/texts.ts';
import { CloseButton } from '../widgets/CloseButton.tsx';
import { Dialog } from '../widgets/Dialog.tsx';
import { canChangeName } from './playerOrCompanyRenaming.ts';
import { usePlayerOrCompanyRenaming } from './usePlayerOrCompanyRenaming.ts';
import './nameChange.css';

const pilotTexts = {
  title: 'rename_pilot_title',
  current: 'rename_current_pilot',
  fresh: 'rename_new_pilot',
  placeholder: 'rename_pilot_placeholder',
  limit: 'rename_pilot_limit',
} as const;
const companyTexts = {
  title: 'rename_company_title',
  current: 'rename_current_company',
  fresh: 'rename_new_company',
  placeholder: 'rename_company_placeholder',
  limit: 'rename_limit',
} as const;

interface Props {
  readonly target: NameChangeTarget;
  readonly onClose: () => void;
}

/** Lets the player buy a new name for themselves or the company. */
export const NameChangeModal = ({ target: opened, onClose }: Props) => {
  const { wish, loadPending, send, write, close } = usePlayerOrCompanyRenaming(opened, onClose);
  const { target, draft, busy, checked, recover, error } = wish;
  const { balance, playerName, companyName } = usePlayerStore();
  const input = useRef<HTMLInputElement>(null);
  const confirm = useRef<HTMLButtonElement>(null);
  const composing = useRef(false);
  const noticeId = useId();

  const texts = target === 'nickname' ? pilotTexts : companyTexts;
  const current = target === 'nickname' ? playerName : companyName;
  const cost = NAME_CHANGE_COST[target];
  const length = countCharacters(draft);
  const isTooLong = length > MAX_NAME_LENGTH;
  const isTooDear = !recover && balance < cost;
  const valid = recover || canChangeName({ target, name: draft }, current, balance);
  const notice = recover ? t('rename_retry_notice') : fill(t('rename_charge_notice'), { cost: dollars(cost) });

  // The field loses the focus while it is locked. Without the focus, Backspace would close the dialog, and not correct the name.
  useEffect(() => {
    if (checked && !busy) (recover ? confirm : input).current?.focus();
  }, [checked, recover, busy]);

  const alerts = new Set([
    ...(isTooLong ? [t(texts.limit)] : []),
    ...(error ? [t(error)] : []),
    ...(isTooDear ? [t('rename_insufficient')] : []),
  ]);
  // `notice` is shown anyway, so the same text isn't repeated as an alert.
  if (recover) alerts.delete(notice);

  const confirmText = () => {
    if (busy) return t('rename_saving');
    return recover ? t('rename_retry') : `${t('rename_confirm')} · ${dollars(cost)}`;
  };

  return (
    <Dialog label={t(texts.title)} className="name-change" onDismiss={() => composing.current || close()}>
      <header>
        <div>
          <small>Wingloom</small>
          <h2>{t(texts.title)}</h2>
        </div>
        <CloseButton disabled={busy} onClick={close}>
          ×
        </CloseButton>
      </header>
      <form
        aria-busy={busy}
        onSubmit={(event) => {
          event.preventDefault();
          if (valid && !composing.current) void send();
        }}
      >
        <div className="current-name">
          <h3>{t(texts.current)}</h3>
          <p>{current}</p>
        </div>
        <label>
          {t(texts.fresh)}
          <input
            ref={input}
            value={draft}
            placeholder={t(texts.placeholder)}
            aria-invalid={isTooLong}
            aria-describedby={noticeId}
            autoComplete="off"
            spellCheck={false}
            dir="auto"
            disabled={busy || !checked || recover}
            onChange={({ target: field }) => write(sanitiseName(field.value))}
            onCompositionStart={() => {
              composing.current = true;
            }}
            onCompositionEnd={() => {
              composing.current = false;
            }}
            onKeyDown={(event) => {
              // The key code 229 means that Enter only completes a word in an input method. This must not submit the form.
              const { isComposing, keyCode } = event.nativeEvent;
              if (event.key === 'Enter' && (isComposing || composing.current || keyCode === 229)) event.preventDefault();
            }}
          />
          <span className={isTooLong ? 'limit error' : 'limit'}>
            <span>{t(texts.limit)}</span>
            <span>
              {length} / {MAX_NAME_LENGTH}
            </span>
          </span>
        </label>
        <dl>
          <dt>{t('rename_balance')}</dt>
          <dd>{dollars(balance)}</dd>
          <dt>{t('rename_cost')}</dt>
          <dd>− {dollars(cost)}</dd>
          <dt>{t('rename_after')}</dt>
          <dd className="after">{recover || isTooDear ? '—' : dollars(balance - cost)}</dd>
        </dl>
        <p id={noticeId} role="status">
          {!checked && !error ? t('rename_checking') : notice}
        </p>
        {[...alerts].map((text) => (
          <p key={text} className="error" role="alert">
            {text}
          </p>
        ))}
        <footer>
          <button type="button" className="quiet" disabled={busy} onClick={close}>
            {t('common_cancel')}
          </button>
          {!checked && error ? (
            <button type="button" className="primary" onClick={() => void loadPending()}>
              {t('rename_retry')}
            </button>
          ) : (
            <button ref={confirm} type="submit" className="primary" disabled={busy || !checked || !valid}>
              {confirmText()}
            </button>
          )}
        </footer>
        <p className="hint">{t(recover ? 'rename_pending_note' : 'rename_cancel_note')}</p>
      </form>
    </Dialog>
  );
};
