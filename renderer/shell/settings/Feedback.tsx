import { useState } from 'react';
import { settle } from '../../state/settle.ts';
import { fill, type TextKey, t } from '../../texts/texts.ts';
import { useSignInStatus } from '../signIn/useSignInStatus.ts';
import { Section } from './Section.tsx';

const longest = 500;
const types = { BUG: 'feedback_type_bug', SUGGESTION: 'feedback_type_suggestion', OTHER: 'feedback_type_other' } as const;

const canSubmitFeedback = (content: string): boolean => {
  const { length } = content.trim();
  return length > 0 && length <= longest;
};

export const Feedback = () => {
  const isSignedIn = useSignInStatus(({ identity }) => identity !== null);
  const [type, setType] = useState('BUG');
  const [content, setContent] = useState('');
  const [isBusy, setIsBusy] = useState(false);
  const [outcome, setOutcome] = useState<TextKey | null>(null);

  const send = async () => {
    setIsBusy(true);
    setOutcome(null);
    // The message is sent as typed, with the spaces around it.
    const fail = () => 'feedback_error' as const;
    const next = await settle<object, TextKey>(window.v1API.feedbackSubmit(type, content), {
      done: () => {
        setType('BUG');
        setContent('');
        return 'feedback_success';
      },
      refused: fail,
      unanswered: fail,
    });
    setOutcome(next);
    setIsBusy(false);
  };
  return (
    <>
      <Section title="feedback_type_label">
        <select
          value={type}
          disabled={isBusy}
          aria-label={t('feedback_type_label')}
          onChange={({ target }) => {
            setType(target.value);
            setOutcome(null);
          }}
        >
          {Object.entries(types).map(([value, name]) => (
            <option key={value} value={value}>
              {t(name)}
            </option>
          ))}
          <option disabled>{`${t('feedback_type_aircraft_request')} · ${t('feedback_intake_closed')}`}</option>
        </select>
      </Section>
      <Section title="feedback_content_label">
        <textarea
          value={content}
          maxLength={longest}
          disabled={isBusy}
          aria-label={t('feedback_content_label')}
          onChange={({ target }) => {
            setContent(target.value);
            setOutcome(null);
          }}
        />
        <p className="hint">{fill(t('feedback_char_count'), { current: content.length, max: longest })}</p>
        {!isSignedIn && <p className="error">{t('feedback_login_required')}</p>}
        {outcome && (
          <p role="status" className={outcome === 'feedback_error' ? 'error' : 'success'}>
            {t(outcome)}
          </p>
        )}
        <button
          type="button"
          className="primary"
          disabled={isBusy || !isSignedIn || !canSubmitFeedback(content)}
          onClick={() => void send()}
        >
          {t('feedback_submit')}
        </button>
      </Section>
    </>
  );
};
