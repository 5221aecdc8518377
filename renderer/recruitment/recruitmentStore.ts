/** Recruits employees: asks the server for random ones, hires those who are new, and leads through the screens that show them. */
import { create } from 'zustand';
import type { ServerReplyData } from '../../rules/records/server/calls.ts';
import type { EmployeeRole, MasterEmployee } from '../../rules/records/staff.ts';
import { readRefusalCode } from '../../rules/serverRefusalReason.ts';
import { triggerCloudSaveUpload } from '../state/cloudSaveUpload.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { isServerReady } from '../state/serverAndSimulatorStatus.ts';
import { tellPlayerIfAnswerPending } from '../state/serverAnswers.ts';
import { settle } from '../state/settle.ts';
import { useStaffStore } from '../state/staffStore.ts';
import { carryOutNextStep, type StepOutcome } from '../state/stepsAfterAnswer.ts';
import { t } from '../texts/texts.ts';
import {
  describeContractError,
  hireAll,
  loadPendingGachaContracts,
  receiveContractAnswer,
  toErrorCode,
} from './employmentContracts.ts';
import {
  buildPresentationOrder,
  findNextHighGradeIndex,
  type GachaResult,
  MULTI_DRAW_COUNT,
  toLocalResult,
} from './gachaResultsAsShown.ts';

type Screen = 'select' | 'film' | 'reveal' | 'cards' | 'result' | 'presentation' | 'grid';

interface Recruitment {
  readonly isOpen: boolean;
  readonly role: EmployeeRole;
  /** All people of the role, from the catalogue. Null until they are loaded. */
  readonly pool: readonly MasterEmployee[] | null;
  /** The instance ids of employees who were drawn by lot but aren't hired yet. */
  readonly pending: readonly string[];
  /** Whether `pending` is up to date. False while `pending` is loading, and while the server can't be reached. */
  readonly isPendingKnown: boolean;
  readonly hasPendingFailed: boolean;
  readonly contractingPendingId: string | null;
  /** Whether a draw is under way. Closing the dialog doesn't end the draw. */
  readonly isDrawing: boolean;
  /** The error code of the last draw. `contractError` is the error code of the last attempt to hire somebody. */
  readonly requestError: string | null;
  readonly contractError: string | null;
  readonly screen: Screen;
  /** The results of the draw, in the order in which the server sent them. */
  readonly results: readonly GachaResult[];
  /** The position of the result that is shown, in the order that `buildPresentationOrder` returns. */
  readonly index: number;
}

const closed = {
  isOpen: false,
  role: 'PILOT',
  pool: null,
  pending: [],
  isPendingKnown: false,
  hasPendingFailed: false,
  contractingPendingId: null,
  requestError: null,
  contractError: null,
  screen: 'select',
  results: [],
  index: 0,
} as const satisfies Omit<Recruitment, 'isDrawing'>;

export const useRecruitment = create<Recruitment>(() => ({ ...closed, isDrawing: false }));
const { getState: get, setState: set } = useRecruitment;

/** Changes whenever the dialog opens or closes. Answers to requests from before the latest change aren't shown any more. */
let opening = 0;

export const selectRole = async (role: EmployeeRole): Promise<void> => {
  const began = opening;
  const isCurrent = () => began === opening && get().role === role;
  set({ role, pool: null, screen: 'select' });
  try {
    const pool = await window.employeesAPI.getAll(role);
    if (isCurrent()) set({ pool });
  } catch (error) {
    if (isCurrent()) set({ requestError: toErrorCode(error) });
  }
};

let lastLook = 0;

export const refreshPendingContracts = async (): Promise<void> => {
  const look = ++lastLook;
  set({ isPendingKnown: false });
  const pending = await loadPendingGachaContracts();
  if (look !== lastLook) return;
  set(pending ? { pending, isPendingKnown: true, hasPendingFailed: false } : { hasPendingFailed: true });
};

/** Marks `pending` as out of date. To be called when the server can't be reached. */
export const markPendingHiringsOutdated = (): void => {
  lastLook += 1;
  set({ isPendingKnown: false });
};

export const prepareRecruitmentDialog = (role: EmployeeRole = 'PILOT'): (() => void) => {
  opening += 1;
  set({ ...closed, isOpen: true });
  void selectRole(role);
  return () => {
    opening += 1;
    set(closed);
  };
};

/** Whether the player can draw now: the catalogue is loaded, everybody drawn before is hired, and no other draw is under way. */
export const canRecruitNow = ({ pool, pending, isPendingKnown, isDrawing }: Recruitment): boolean =>
  pool !== null && isPendingKnown && pending.length === 0 && !isDrawing;

/** Hires these employees. Returns true when all of them have been hired. */
const hire = async (instanceIds: readonly (string | null)[]): Promise<boolean> => {
  const known = instanceIds.filter((id) => id !== null);
  const contractError = (await hireAll(known)) ?? (known.length < instanceIds.length ? 'EMPLOYEE_INSTANCE_MISSING' : null);
  if (contractError !== null) set({ contractError });
  return contractError === null;
};

type Draw = ServerReplyData<'POST /v1/gacha/roll'>;

/** Stores the results of a draw and hires the new people. Returns null when one of them couldn't be hired yet. */
const receive = async ({ economy, pity, rolls }: Draw, role: EmployeeRole): Promise<readonly GachaResult[] | null> => {
  const player = usePlayerStore.getState();
  player.applyServerEconomy(economy);
  player.applyServerPity(pity);
  useStaffStore.getState().reloadFromDb();
  const pool = await window.employeesAPI.getAll(role);
  const results = rolls.map((roll) => toLocalResult(roll, role, pool));
  const newcomers = results.flatMap((result) => (result.type === 'employee' && !result.isDuplicate ? [result] : []));
  const areHired = await hire(newcomers.map(({ instanceId }) => instanceId));
  if (newcomers.length > 0) void refreshPendingContracts();
  if (areHired && (rolls.length === MULTI_DRAW_COUNT || newcomers.length > 0)) triggerCloudSaveUpload(0, { silent: true });
  return areHired ? results : null;
};

const fail = (requestError: string): null => {
  set({ requestError });
  return null;
};

const present = (results: readonly GachaResult[]): void => set({ results, index: 0, screen: 'film' });

/** Asks the server for random employees, and shows them. If the player closes the dialog, they are hired, but not shown. */
export const recruitEmployees = async (count: 1 | 5): Promise<void> => {
  if (!canRecruitNow(get()) || !isServerReady() || usePlayerStore.getState().specialCurrency < count) return;
  const began = opening;
  set({ isDrawing: true, requestError: null, contractError: null });
  const { role } = get();
  const call = window.v1API.gachaRoll(role, count, { kind: 'HIRE', employees: null });
  const results = await settle<Draw, readonly GachaResult[] | null>(call, {
    done: (data, { requestId = '' }) => carryOutNextStep(requestId, () => receive(data, role)),
    refused: (refusal) => fail(readRefusalCode(refusal)),
    unanswered: (failure) => (tellPlayerIfAnswerPending(failure) ? null : fail(failure.code)),
  }).catch((error: unknown) => fail(toErrorCode(error)));
  set({ isDrawing: false });
  if (results && results.length > 0 && began === opening) present(results);
};

/** Returns the reason why somebody couldn't be hired, in the player's language, or null when hiring hasn't failed. */
const readRest = (): StepOutcome => {
  const { contractError } = get();
  return contractError && describeContractError(contractError);
};

/** Processes a draw that was answered late. Returns true when the dialog shows the outcome, otherwise what to tell the player. */
export const receiveLateRecruits = async (
  data: Draw,
  requestId: string,
  role: EmployeeRole,
): Promise<true | { readonly rest: StepOutcome }> => {
  set({ isDrawing: true, requestError: null, contractError: null });
  const results = await carryOutNextStep(requestId, () => receive(data, role)).finally(() => set({ isDrawing: false }));
  if (!get().isOpen || get().screen !== 'select') return { rest: readRest() };
  if (results) present(results);
  return true;
};

/** Continues a series of hirings after a late answer. With null, it hires everybody who was drawn but isn't hired yet. */
export const hireRemainingRecruits = async (instanceIds: readonly string[] | null): Promise<StepOutcome> => {
  const waiting = instanceIds ?? (await loadPendingGachaContracts());
  if (!waiting) return t('gacha_pending_contract_error');
  const areHired = await hire(waiting);
  await refreshPendingContracts();
  return areHired ? null : readRest();
};

export const receiveLateHiring = async (data: ServerReplyData<'POST /v1/employees/hire-contract'>): Promise<void> => {
  await receiveContractAnswer(data);
  set({ contractError: null });
  await refreshPendingContracts();
};

export const retryHiring = async (contractingPendingId: string): Promise<void> => {
  if (get().contractingPendingId !== null || !isServerReady()) return;
  set({ contractingPendingId, contractError: null });
  if (await hire([contractingPendingId])) triggerCloudSaveUpload(0, { silent: true });
  await refreshPendingContracts();
  set({ contractingPendingId: null });
};

export const returnToRoleSelection = (): void => set({ screen: 'select', results: [], index: 0 });

/** Shows the person at `index`. If there is nobody at that position, it shows all results together. */
const showFrom = (index: number): void => {
  const isThere = index >= 0 && index < get().results.length;
  set(isThere ? { index } : { screen: 'grid' });
};

/** Leads from the screen `from` to the next one. A second press of the same button changes nothing. */
export const showNextScreen = (from: Screen, index = 0): void => {
  const { screen, results, index: shown } = get();
  if (screen !== from) return;
  if (from === 'film') set({ screen: 'reveal' });
  else if (from === 'reveal') set({ screen: 'cards' });
  else if (from === 'cards') set({ screen: results.length > 1 ? 'presentation' : 'result' });
  else if (from === 'presentation' && index === shown) showFrom(index + 1);
};

/** Leads to the next person of a high grade. If none follows, it leads to all results together. */
export const showNextHighGradeResult = (index: number): void => {
  const { screen, results, index: shown } = get();
  if (screen === 'presentation' && index === shown) showFrom(findNextHighGradeIndex(buildPresentationOrder(results), index));
};
