import { useEffect, useRef, useState } from 'react';
import { usePlayerStore } from '../state/playerStore.ts';
import { t } from '../texts/texts.ts';

const IdField = ({ id, onSave }: { readonly id: string; readonly onSave: (id: string) => void }) => {
  const field = useRef<HTMLInputElement>(null);
  const [draft, setDraft] = useState(id);
  useEffect(() => field.current?.focus({ preventScroll: true }), []);
  return (
    <form
      onSubmit={(event) => {
        event.preventDefault();
        if (draft.trim()) onSave(draft);
      }}
    >
      <input
        ref={field}
        value={draft}
        aria-label="SimBrief ID"
        placeholder={t('mi_simbrief_ph')}
        autoComplete="off"
        spellCheck={false}
        onChange={({ target }) => setDraft(target.value)}
      />
      <button type="submit" className="primary" disabled={!draft.trim()}>
        {t('common_save')}
      </button>
    </form>
  );
};

/** Shows the SimBrief account from which missions load their flight plans. */
export const SimBriefCard = () => {
  const { simbriefId, setSimbriefId } = usePlayerStore();
  const [isEditing, setIsEditing] = useState(!simbriefId);
  const save = (id: string) => {
    setSimbriefId(id);
    setIsEditing(false);
  };
  return (
    <section className="panel simbrief-card">
      <h2>{t('mi_simbrief_label')}</h2>
      {!isEditing && (
        <button type="button" className="quiet" onClick={() => setIsEditing(true)}>
          {t('common_change')}
        </button>
      )}
      <p>SimBrief ID {!isEditing && <b>{'*'.repeat(simbriefId.length)}</b>}</p>
      {isEditing && <IdField id={simbriefId} onSave={save} />}
    </section>
  );
};
