/** Assigns mechanics, dispatchers and clerks to the hub. A change shows at once, and is undone when the server refuses it. */
import { useMemo } from 'react';
import { create } from 'zustand';
import { type HrSeats, type HrSeatsChosenByPlayer, hrSeatKey, resolveHrSeats } from '../../../rules/company/hrEmployeeSeating.ts';
import { getHubMechanicSeats } from '../../../rules/fleet/hubMechanicsAndSkillFactors.ts';
import type { V1Failure, V1Success } from '../../../rules/records/server/callResult.ts';
import type { StepAfterAnswer } from '../../../rules/records/server/stepsAfterAnswer.ts';
import type { EmployeeRole } from '../../../rules/records/staff.ts';
import { hrSlotCount } from '../../../rules/staff/assignedHrStaff.ts';
import { listOf, nullOr, parseAndCheckJson, text } from '../../../rules/valueShapes.ts';
import type { StaffRecord } from '../../state/employeeRowConversion.ts';
import { gameProgressStorage } from '../../state/gameProgressStorage.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { applyServerAnswer, settleAndExplainFailure } from '../../state/serverAnswers.ts';
import { useStaffStore } from '../../state/staffStore.ts';
import { carryOutNextStep, type StepOutcome } from '../../state/stepsAfterAnswer.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { fill, t } from '../../texts/texts.ts';
import { closeStaffChooser, showStaffAssignmentMessage } from './assignments.ts';

export type GroundRole = Exclude<EmployeeRole, 'PILOT'>;

const HR_SEAT_ORDER = 'company.hrSeatOrder';

export const readHrSeatOrder = (): HrSeatsChosenByPlayer => {
  const order = parseAndCheckJson(gameProgressStorage.getItem(HR_SEAT_ORDER), listOf(nullOr(text)));
  return order?.length === 2 ? order : [];
};

interface HubMoves {
  readonly hrOrder: HrSeatsChosenByPlayer;
  /**
   * The moves that the server hasn't answered yet. For each `hired_id`: the hub's code, or null when the employee leaves the hub.
   */
  readonly moving: ReadonlyMap<number, string | null>;
  readonly isBusy: boolean;
}

const atRest = { moving: new Map(), isBusy: false };

export const usePendingHubStaffMoves = create<HubMoves>(() => ({ hrOrder: [], ...atRest }));

export const loadHrEmployeeSeating = (): void => usePendingHubStaffMoves.setState({ hrOrder: readHrSeatOrder() });

const describeHub = (
  staff: readonly StaffRecord[],
  hub: string | null,
  officeLevel: number,
  { moving, hrOrder }: Pick<HubMoves, 'moving' | 'hrOrder'>,
) => {
  const employees = staff.map((employee) => {
    const icao = moving.get(employee.hired_id);
    return icao === undefined ? employee : { ...employee, assigned_icao: icao };
  });
  const atHub = (role: GroundRole) => employees.filter((one) => one.role === role && one.assigned_icao === hub);
  const clerks = atHub('HR');
  return {
    employees,
    mechanics: getHubMechanicSeats(employees, hub),
    dispatcher: atHub('DISPATCHER')[0] ?? null,
    clerks,
    hrSeats: resolveHrSeats(clerks, hrSlotCount(officeLevel) > 1 ? hrOrder : []),
  };
};

export const useHubStaff = () => {
  const employees = useStaffStore((staff) => staff.employees);
  const hub = usePlayerStore(({ hubIcaos }) => hubIcaos[0] ?? null);
  const officeLevel = usePlayerStore((player) => player.officeLevel);
  const moves = usePendingHubStaffMoves();
  return useMemo(() => describeHub(employees, hub, officeLevel, moves), [employees, hub, officeLevel, moves]);
};

/** Reads the hub and its staff from the stores, without moves that the server hasn't confirmed. */
const currentHub = () => {
  const { hubIcaos, officeLevel } = usePlayerStore.getState();
  const hub = hubIcaos[0] ?? null;
  const hasTwoClerks = hrSlotCount(officeLevel) > 1;
  return {
    hub,
    hasTwoClerks,
    ...describeHub(useStaffStore.getState().employees, hub, officeLevel, { ...usePendingHubStaffMoves.getState(), ...atRest }),
  };
};

/** Thrown to stop a change of the hub's staff. The message is shown to the player, unless it is empty. */
class Stopped extends Error {}

const checkEpoch = (epoch: string | null): void => {
  if (gameProgressStorage.getEpoch() !== epoch) throw new Stopped();
};

const saveHrSeats = (seats: HrSeats<StaffRecord>, epoch: string | null): void => {
  checkEpoch(epoch);
  const hrOrder = seats.map((employee) => employee && hrSeatKey(employee));
  try {
    gameProgressStorage.setItem(HR_SEAT_ORDER, JSON.stringify(hrOrder));
  } catch (error) {
    console.error('[hub staff] the order of the seats could not be saved:', error);
    showStaffAssignmentMessage(false, t('cp_hub_err_server'), { lasting: true });
    throw new Stopped();
  }
  usePendingHubStaffMoves.setState({ hrOrder });
};

const refuse = ({ code }: Pick<V1Failure, 'code'>): string =>
  t(code === 'NETWORK_ERROR' ? 'srv_action_locked' : 'cp_hub_err_server');

/**
 * Asks the server to move an employee. `next` is the step that follows, such as filling the seat that has become free. Returns
 * the id of the request.
 */
const place = async (
  { hired_id, isSample }: StaffRecord,
  icao: string | null,
  next: StepAfterAnswer | null = null,
): Promise<string> => {
  // While the player has no employees, the page shows invented ones, marked with `isSample`. Without this check, a real employee
  // with the same `hired_id` might be moved instead.
  if (isSample) throw new Stopped(t('ans_not_now'));
  let request = '';
  const receive = (data: object, { requestId = '' }: Pick<V1Success, 'requestId'>): void => {
    applyServerAnswer(data);
    request = requestId;
  };
  const reason = await settleAndExplainFailure(window.v1API.employeeAssign(hired_id, null, null, icao, next), receive, refuse);
  if (reason !== null) throw new Stopped(reason);
  return request;
};

const attempt = async (action: (epoch: string | null) => Promise<void>): Promise<StepOutcome> => {
  try {
    await action(gameProgressStorage.getEpoch());
    return null;
  } catch (error) {
    if (error instanceof Stopped) return error.message;
    console.error('[hub staff]', error);
    return t('cp_hub_err_server');
  }
};

/**
 * Runs the action, unless another one is still running. Until the server has answered, the people in `moving` are shown at their
 * new places.
 */
const act = async (moving: HubMoves['moving'], action: (epoch: string | null) => Promise<void>): Promise<void> => {
  if (usePendingHubStaffMoves.getState().isBusy) return;
  usePendingHubStaffMoves.setState({ isBusy: true, moving });
  const reason = await attempt(action).finally(() => usePendingHubStaffMoves.setState(atRest));
  if (reason) showStaffAssignmentMessage(false, reason);
  else if (reason !== null) closeStaffChooser();
};

const withSeat = (seats: HrSeats<StaffRecord>, index: number, employee: StaffRecord | null): HrSeats<StaffRecord> =>
  index === 0 ? [employee, seats[1]] : [seats[0], employee];

/** Assigns an employee to a seat that is free. */
const fillSeat = async (employee: StaffRecord, seat: number, epoch: string | null): Promise<void> => {
  const { hub, hrSeats } = currentHub();
  if (!hub) throw new Stopped();
  await place(employee, hub);
  if (employee.role === 'HR') saveHrSeats(withSeat(hrSeats, seat, employee), epoch);
};

/** To be called when a late answer has freed a seat at the hub. Gives the seat to the employee for whom the player wanted it. */
export const fillFreedHubSeat = (instanceId: string, seat: number): Promise<StepOutcome> => {
  const employee = useStaffStore.getState().employees.find((one) => one.server_instance_id === instanceId);
  return employee ? attempt((epoch) => fillSeat(employee, seat, epoch)) : Promise.resolve(null);
};

const assignedText = { MECHANIC: 'cp_assigned_mechanic', DISPATCHER: 'cp_assigned_dispatcher', HR: 'cp_assigned_hr' } as const;

export const assignToHub = (employee: StaffRecord, role: GroundRole, seat: number): Promise<void> => {
  const { hub, hasTwoClerks, mechanics, dispatcher, hrSeats } = currentHub();
  if (!hub) return Promise.resolve();
  const isSeated = role === 'HR' && hasTwoClerks && hrSeats.some((one) => one?.hired_id === employee.hired_id);
  const holder = { MECHANIC: mechanics[seat], DISPATCHER: dispatcher, HR: hrSeats[seat] }[role] ?? null;
  const leaves = holder !== null && holder.hired_id !== employee.hired_id && !isSeated;
  const moving = new Map<number, string | null>([[employee.hired_id, hub]]);
  if (leaves) moving.set(holder.hired_id, null);

  return act(moving, async (epoch) => {
    if (isSeated) {
      saveHrSeats([hrSeats[1], hrSeats[0]], epoch);
      return closeStaffChooser();
    }
    if (leaves) {
      const { server_instance_id: instanceId } = employee;
      const left = await place(holder, null, instanceId ? { kind: 'POST_AT_HUB', employee: instanceId, seat } : null);
      await carryOutNextStep(left, async () => {
        checkEpoch(epoch);
        if (role === 'HR') saveHrSeats(withSeat(hrSeats, seat, null), epoch);
        await fillSeat(employee, seat, epoch);
      });
    } else await fillSeat(employee, seat, epoch);
    closeStaffChooser();
    showStaffAssignmentMessage(true, fill(t(assignedText[role]), { name: getEmpName(employee) ?? '', ac: hub }));
  });
};

export const unassignFromHub = (employee: StaffRecord): Promise<void> =>
  act(new Map([[employee.hired_id, null]]), async (epoch) => {
    const { hrSeats } = currentHub();
    await place(employee, null);
    const seat = hrSeats.findIndex((one) => one?.hired_id === employee.hired_id);
    if (seat >= 0) saveHrSeats(withSeat(hrSeats, seat, null), epoch);
    showStaffAssignmentMessage(true, fill(t('cp_pilot_unassigned'), { name: getEmpName(employee) ?? '' }));
  });
