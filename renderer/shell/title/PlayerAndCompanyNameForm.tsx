import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { sanitiseName } from '../../../rules/sanitiseName.ts';
import { t } from '../../texts/texts.ts';
import { askToConfirmNames, maxNameLength } from './registerPlayerAndCompanyNames.ts';
import { pickRandomAirlineNamePlaceholder } from './suggestedAirlineNames.ts';
import { setTitleScreenState, useTitleScreenStore } from './useTitleScreenStore.ts';

export const PlayerAndCompanyNameForm = () => {
  const { companyName, playerName, error, dialog } = useTitleScreenStore();
  const [suggestion] = useState(pickRandomAirlineNamePlaceholder);
  const firstField = useRef<HTMLInputElement>(null);
  // When the dialog for confirming the names closes, this field gets the focus again, so that the player can change a name.
  useEffect(() => {
    if (!dialog) firstField.current?.focus();
  }, [dialog]);

  const reviewOnEnter = (event: KeyboardEvent) => {
    // While a character is being composed, Enter confirms it. Some browsers show that only by the key code 229.
    if (event.key !== 'Enter' || event.nativeEvent.isComposing || event.keyCode === 229) return;
    event.preventDefault();
    askToConfirmNames();
  };
  return (
    <section className="panel name-form">
      <h1>{t('ss_newgame_title')}</h1>
      <label>
        {t('ss_name_pilot')}
        <input
          ref={firstField}
          value={playerName}
          maxLength={maxNameLength}
          placeholder={t('ss_name_pilot_ph')}
          spellCheck={false}
          onKeyDown={reviewOnEnter}
          onChange={({ target }) => setTitleScreenState({ playerName: sanitiseName(target.value), error: null })}
        />
      </label>
      <label>
        {t('ss_name_airline')}
        <input
          value={companyName}
          maxLength={maxNameLength}
          placeholder={suggestion}
          spellCheck={false}
          onKeyDown={reviewOnEnter}
          onChange={({ target }) => setTitleScreenState({ companyName: sanitiseName(target.value), error: null })}
        />
      </label>
      <p className="hint">{t('ss_name_change_hint')}</p>
      <p className="error" role="alert">
        {error && !dialog && t(error)}
      </p>
      <footer>
        <button type="button" className="quiet" onClick={() => setTitleScreenState({ phase: 'menu', error: null })}>
          {t('ss_prev')}
        </button>
        <button type="button" className="primary" onClick={askToConfirmNames}>
          {t('ss_next')}
        </button>
      </footer>
    </section>
  );
};
