import { IdleCharacterPortrait } from '../characters/IdleCharacterPortrait.tsx';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { t } from '../texts/texts.ts';
import './tutorial.css';
import { getTutorialStepDef } from './tutorialSteps.ts';
import { advanceTutorialTalk, isTaskDone, resolveTutorialDialogue, useWhatGuideHasSaid } from './tutorialTalk.ts';

const guidePicture = '/images/CHARACTERS/hr/h_yui.png';

/** Shows the previous task, which is done, and the current one. If that is done, too, the guide still has something to say. */
const TutorialChecklist = ({ step, isDone }: { readonly step: number; readonly isDone: boolean }) => {
  const before = getTutorialStepDef(step - 1)?.checklist;
  return (
    <ul className="tutorial-tasks">
      {before && <li className="done">✓ {before}</li>}
      <li className={isDone ? 'done' : ''}>
        {isDone ? '✓' : '☐'} {getTutorialStepDef(step)?.checklist}
      </li>
    </ul>
  );
};

/** Whether the task is done. The component is rendered again whenever this might have changed. */
const useIsTaskDone = (step: number): boolean => {
  usePlayerStore();
  useMissionStore(({ activeMission }) => activeMission);
  useStaffStore(({ employees }) => employees);
  return isTaskDone(step);
};

/** Shows Yui, who guides a new company through its first operations. She never blocks a click. */
export const TutorialOverlay = () => {
  const step = usePlayerStore(({ tutorialStep }) => tutorialStep);
  const said = useWhatGuideHasSaid(step);
  const isDone = useIsTaskDone(step);
  const definition = getTutorialStepDef(step);
  if (!definition) return null;
  const { visible, text, action } = resolveTutorialDialogue(definition, isDone, said);
  return (
    <aside className="tutorial">
      <div>
        {definition.kind === 'task' && <TutorialChecklist step={step} isDone={isDone} />}
        {visible && (
          <section className="tutorial-bubble" aria-live="polite">
            <p className="lines">{text}</p>
            <button type="button" onClick={() => advanceTutorialTalk(action)}>
              {t('tut_confirm')}
            </button>
          </section>
        )}
      </div>
      {visible && (
        <div className="guide">
          <IdleCharacterPortrait className="character" src={guidePicture} alt="" />
        </div>
      )}
    </aside>
  );
};
