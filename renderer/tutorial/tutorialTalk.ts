/** Decides what the guide of a new company says next, and when she goes on to the next step by herself. */
import { create } from 'zustand';
import { combineCleanups } from '../combineCleanups.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { getTutorialStepDef, TUTORIAL_DONE_STEP, type TutorialStep } from './tutorialSteps.ts';
import { isTutorialTaskComplete } from './tutorialTasks.ts';

interface Said {
  /** The step that the other fields are about. */
  readonly step: number;
  /** Whether the player has confirmed the step's `dialogue`. */
  readonly isAcknowledged: boolean;
  readonly guideIndex: number;
  readonly noticeIndex: number;
}

const nothingSaid = (step: number): Said => ({ step, isAcknowledged: false, guideIndex: 0, noticeIndex: 0 });

/** What the guide has already said. This is kept when the player leaves the home screen, but not when the page is reloaded. */
const useTutorialTalk = create<Said>(() => nothingSaid(0));

export const getWhatGuideHasSaid = (step: number): Said => {
  const said = useTutorialTalk.getState();
  return said.step === step ? said : nothingSaid(step);
};

export const useWhatGuideHasSaid = (step: number): Said => {
  useTutorialTalk();
  return getWhatGuideHasSaid(step);
};

type Action = 'advance-step' | 'complete' | 'ack-main' | 'advance-guide' | 'advance-notice';

interface Bubble {
  readonly visible: boolean;
  readonly text: string;
  /** What happens when the player confirms the text. */
  readonly action: Action;
}

export const resolveTutorialDialogue = (
  { kind, dialogue, guide = [], notice = [] }: Omit<TutorialStep, 'step'>,
  isDone: boolean,
  { isAcknowledged, guideIndex, noticeIndex }: Omit<Said, 'step'>,
): Bubble => {
  const say = (text: string, action: Action): Bubble => ({ visible: true, text, action });
  if (kind === 'intro') return say(dialogue, 'advance-step');
  if (kind === 'outro') return say(dialogue, 'complete');
  if (!isAcknowledged) return say(dialogue, 'ack-main');
  const hint = guide[guideIndex];
  if (hint !== undefined) return say(hint, 'advance-guide');
  const news = isDone ? notice[noticeIndex] : undefined;
  if (news !== undefined) return say(news, noticeIndex === notice.length - 1 ? 'advance-step' : 'advance-notice');
  return { visible: false, text: '', action: 'ack-main' };
};

export const isTaskDone = (step: number): boolean => {
  const { assignedAircraftId, aircraft, careerStats, hubIcaos } = usePlayerStore.getState();
  return isTutorialTaskComplete(step, {
    playerAircraftId: assignedAircraftId,
    aircraft,
    hasMission: useMissionStore.getState().activeMission !== null,
    totalFlights: careerStats.totalFlights,
    // While the save has no employees, the store holds invented ones, who don't count.
    employees: useStaffStore.getState().employees.filter(({ isSample }) => !isSample),
    hubIcao: hubIcaos[0],
  });
};

export const advanceTutorialTalk = (action: Action): void => {
  const { tutorialStep: step, setTutorialStep } = usePlayerStore.getState();
  const said = getWhatGuideHasSaid(step);
  if (action === 'advance-step') setTutorialStep(step + 1);
  else if (action === 'complete') setTutorialStep(TUTORIAL_DONE_STEP);
  else if (action === 'ack-main') useTutorialTalk.setState({ ...said, isAcknowledged: true });
  else if (action === 'advance-guide') useTutorialTalk.setState({ ...said, guideIndex: said.guideIndex + 1 });
  else useTutorialTalk.setState({ ...said, noticeIndex: said.noticeIndex + 1 });
};

/**
 * Goes on to the next step when the task is done and the player has confirmed the hints. Steps with a `notice` are left out,
 * because they end when the player confirms the notice.
 */
const goOn = (): void => {
  const { tutorialStep: step, setTutorialStep } = usePlayerStore.getState();
  const { kind, guide = [], notice = [] } = getTutorialStepDef(step) ?? {};
  const { isAcknowledged, guideIndex } = getWhatGuideHasSaid(step);
  const isHeard = guide.length === 0 || (isAcknowledged && guideIndex >= guide.length);
  if (kind === 'task' && notice.length === 0 && isHeard && isTaskDone(step)) setTutorialStep(step + 1);
};

/** Moves the tutorial on whenever a task is done, until the returned function is called. */
export const advanceTutorialWhenTaskDone = (): (() => void) => {
  const ends = [usePlayerStore, useMissionStore, useStaffStore, useTutorialTalk].map((store) => store.subscribe(goOn));
  goOn();
  return combineCleanups(ends);
};
