/**
 * Handles the server's late answers. Each is passed to the function that also handles answers that come in time. After that, the
 * next steps of the wish are carried out, and the player is told whether the wish is done.
 */
import type { LateAnswer, ServerCallAnsweredLate, ServerCallRefusedLate } from '../../../bridge/v1/lateAnswers.ts';
import type { V1Success } from '../../../rules/records/server/callResult.ts';
import type {
  StepAfterAnswer,
  StepAfterAnswerKind,
  StepAfterAnswerOfKind,
} from '../../../rules/records/server/stepsAfterAnswer.ts';
import { receiveCheckRideFeeAnswer, requestPaidCheckRide } from '../../checkRide/applyForCheckRide.ts';
import { combineCleanups } from '../../combineCleanups.ts';
import { fillFreedHubSeat } from '../../company/assignments/hubSeatAssignment.ts';
import { seatPlayerAfterLateAnswer } from '../../company/assignments/pilotSeatAssignment.ts';
import { receiveHubTransferAnswer } from '../../company/hub/hubAirportChange.ts';
import { receiveLoanAnswer, receiveRepaymentAnswer } from '../../company/loans/loans.ts';
import { receiveUpgradeAnswer } from '../../company/office/officeUpgrade.ts';
import { receiveSettlementAnswer } from '../../company/weeklySettlement/settleWeek.ts';
import { approveFlightsAfterLeaseRenewal } from '../../hangar/crewFlightsAndLeaseRenewal.ts';
import { receiveFerryAnswer } from '../../hangar/fleetMoves.ts';
import { showNewName } from '../../header/playerOrCompanyRenaming.ts';
import { receiveJourneyAnswer } from '../../map/travel/playerTravel.ts';
import { receiveAircraft, receiveNewAircraft } from '../../market/aircraftPurchaseAndLeaseAnswers.ts';
import { receiveItemSaleAnswer, receiveStackSaleAnswer } from '../../market/items/sellItems.ts';
import { receiveAircraftSaleAnswer } from '../../market/own/aircraftSalesAndLeases.ts';
import { receiveBoughtItem } from '../../market/shop/buyItem.ts';
import { hireRemainingRecruits, receiveLateHiring, receiveLateRecruits } from '../../recruitment/recruitmentStore.ts';
import { receiveLateSeatConfirmation, receiveLateSeatRefusal } from '../../state/crewChanges.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { callWhenAuthorityPhaseBegins } from '../../state/serverAndSimulatorStatus.ts';
import { applyServerAnswer } from '../../state/serverAnswers.ts';
import {
  areNextStepsSkipped,
  carryOutNextStep,
  runWithoutDuplicateSteps,
  type StepOutcome,
} from '../../state/stepsAfterAnswer.ts';
import { forgetWishOutcomes, tellPlayerWishOutcome } from '../../state/wishOutcomes.ts';
import { fill, type TextKey, t } from '../../texts/texts.ts';

type Answered<Call extends ServerCallAnsweredLate> = Extract<LateAnswer, { readonly call: Call; readonly data: unknown }>;
type DataOf<Call extends ServerCallAnsweredLate> = Answered<Call>['data'];

// biome-ignore lint/suspicious/noConfusingVoidType: most `receive` functions return nothing
type Told = boolean | string | { readonly rest: StepOutcome } | null | void;

interface Late<Call extends ServerCallAnsweredLate> {
  /** The name of the wish in the message to the player. Null when the player gets no message. */
  readonly wish: TextKey | null;
  /**
   * Processes the late answer. The returned value changes the message to the player: true means that no message is needed, a
   * string is added to the title, and an object tells in `rest` why only a part of the wish was done.
   */
  readonly receive: (data: DataOf<Call>, answer: V1Success<DataOf<Call>>, late: Answered<Call>) => Told | Promise<Told>;
  /** Called with the error code when the server has refused the wish, before the player gets a message about the refusal. */
  readonly refuse?: (code: string) => void;
  /**
   * Returns the message's text for a wish whose outcome is random, such as a promotion. Other wishes are simply reported as done.
   */
  readonly news?: (data: DataOf<Call>) => TextKey;
}

const late: { readonly [Call in ServerCallAnsweredLate]: Late<Call> } = {
  'POST /v1/account/rename': { wish: 'ans_wish_name', receive: showNewName },
  'POST /v1/economy/loan/borrow': { wish: 'cp_tx_loan_taken', receive: receiveLoanAnswer },
  'POST /v1/economy/loan/repay': { wish: 'cp_tx_loan_repaid', receive: receiveRepaymentAnswer },
  'POST /v1/economy/settle-week': { wish: null, receive: (week, answer) => receiveSettlementAnswer(week, answer) },

  'POST /v1/aircraft/purchase': {
    wish: 'cp_tx_ac_buy',
    receive: (bought, _, { request }) => receiveNewAircraft(bought, request.discount_item_id),
  },
  'POST /v1/aircraft/lease': { wish: 'cp_tx_lease', receive: receiveAircraft },
  'POST /v1/aircraft/sell': {
    wish: 'cp_tx_ac_sell',
    receive: (sold, answer, { about }) => receiveAircraftSaleAnswer(sold, answer, about),
  },
  'POST /v1/aircraft/return-lease': { wish: 'mkt_return_title', receive: () => usePlayerStore.getState().reloadFromDb() },
  'POST /v1/aircraft/renew-lease': { wish: 'cp_tx_lease_renewal', receive: applyServerAnswer },
  'POST /v1/shop/buy': { wish: 'cp_tx_item_buy', receive: receiveBoughtItem },
  'POST /v1/inventory/sell': {
    wish: 'cp_tx_item_sell',
    receive: (sold, answer, { request }) => receiveItemSaleAnswer(sold, answer, request.quantity),
  },
  'POST /v1/inventory/sell-all': { wish: 'cp_tx_item_sell', receive: receiveStackSaleAnswer },

  'POST /v1/gacha/roll': {
    wish: 'ans_wish_recruitment',
    receive: (draw, _, { requestId, request }) => receiveLateRecruits(draw, requestId, request.role),
  },
  'POST /v1/employees/hire-contract': { wish: 'cp_tx_hire', receive: receiveLateHiring },
  'POST /v1/employees/enhance': { wish: 'cp_tx_enhance', receive: applyServerAnswer },
  'POST /v1/employees/promote-manual': {
    wish: 'cp_tx_promotion',
    receive: applyServerAnswer,
    news: ({ result }) => (result.success ? 'enh_manual_success' : 'enh_manual_fail'),
  },
  'POST /v1/employees/reroll-skill': {
    wish: 'cp_tx_skill_reroll',
    receive: applyServerAnswer,
    news: ({ result }) => (result.success ? 'enh_swap_success' : 'enh_swap_fail'),
  },
  'POST /v1/employees/convert-card': { wish: 'ans_wish_cards', receive: applyServerAnswer },
  'POST /v1/employees/convert-all-cards': { wish: 'ans_wish_cards', receive: applyServerAnswer },
  'POST /v1/employees/assign': { wish: 'cp_assign_btn', receive: applyServerAnswer },
  'POST /v1/employees/assign-batch': {
    wish: 'cp_assign_btn',
    receive: receiveLateSeatConfirmation,
    refuse: receiveLateSeatRefusal,
  },
  'POST /v1/employees/fire': { wish: 'stf_fire_btn', receive: applyServerAnswer },
  'POST /v1/operations/employee-bonus': { wish: 'cp_tx_bonus', receive: applyServerAnswer },

  'POST /v1/hubs/designate': { wish: 'cp_tx_hub_xfer', receive: (hub, answer) => receiveHubTransferAnswer(hub, answer) },
  'POST /v1/office/upgrade': { wish: 'cp_tx_office', receive: receiveUpgradeAnswer },
  'POST /v1/operations/travel': { wish: 'cp_tx_travel', receive: receiveJourneyAnswer },

  'POST /v1/operations/relocate': {
    wish: 'cp_tx_relocation',
    receive: (ferry) => {
      receiveFerryAnswer(ferry);
      return true;
    },
  },
  // The player needs no message about these two calls, because the page reports the end of a hired crew's mission anyway.
  'POST /v1/ai-missions/collect': { wish: null, receive: applyServerAnswer },
  'POST /v1/ai-missions/cancel': { wish: null, receive: applyServerAnswer },
  'POST /v1/ai-missions/return-hub': { wish: 'hgr_hubmove_title', receive: applyServerAnswer },
  'POST /v1/operations/craft': { wish: 'cp_tx_craft', receive: applyServerAnswer },
  'POST /v1/operations/craft/grade': { wish: null, receive: applyServerAnswer },
  'POST /v1/operations/check-ride/pay': { wish: 'cp_tx_check_ride', receive: receiveCheckRideFeeAnswer },
  'POST /v1/reward-mails/claim': { wish: 'email_reward_attachment', receive: applyServerAnswer },
};

const goOnWith: { readonly [Kind in StepAfterAnswerKind]: (step: StepAfterAnswerOfKind<Kind>) => Promise<StepOutcome> } = {
  TAKE_SEAT: ({ aircraft }) => seatPlayerAfterLateAnswer(aircraft),
  POST_AT_HUB: ({ employee, seat }) => fillFreedHubSeat(employee, seat),
  HIRE: ({ employees }) => hireRemainingRecruits(employees),
  DISPATCH: ({ aircraft }) => approveFlightsAfterLeaseRenewal(aircraft),
  CHECK_RIDE: ({ ratingIndex }) => requestPaidCheckRide(ratingIndex),
};

const tell = (wish: TextKey | null, news: string, name?: unknown): void => {
  const title = wish && [t(wish), ...(typeof name === 'string' && name ? [name] : [])].join(' · ');
  if (title) tellPlayerWishOutcome(`${title}\n${news}`);
};

/** Tells the player that the wish is done, or why its next steps couldn't be carried out. */
const tellOutcome = (wish: TextKey | null, rest: StepOutcome, done: TextKey = 'ans_late_done', name?: unknown): void => {
  if (rest === null) tell(wish, t(done), name);
  else if (rest) tell(wish, fill(t('ans_late_half'), { reason: rest }), name);
};

let inTurn: Promise<unknown> = Promise.resolve();

/**
 * Carries out the next step that waits for this request's answer, or returns undefined when none is waiting any more. Steps run
 * one after the other, because a later step can undo an earlier one.
 */
const carryOutOpenStep = (requestId: string): Promise<StepOutcome | undefined> => {
  const work = async (): Promise<StepOutcome | undefined> => {
    const step = (await window.v1API.nextSteps()).find((open) => open.requestId === requestId);
    if (!step) return undefined;
    const { next } = step;
    // The cast is safe, because each function in `goOnWith` takes the steps of its own kind. The compiler can't see this.
    const goOn = goOnWith[next.kind] as (step: StepAfterAnswer) => Promise<StepOutcome>;
    return carryOutNextStep(requestId, () => goOn(next));
  };
  const rest = inTurn.then(work).catch((error) => {
    console.error('[next step]', requestId, error);
    return t('ans_not_now');
  });
  inTurn = rest;
  return rest;
};

const isLateAnswerCall = (call: string): call is ServerCallAnsweredLate => Object.hasOwn(late, call);

/** Carries out the next steps that were left open when the page was reloaded or the program ended. */
const takeUpNextSteps = async (): Promise<void> => {
  for (const { requestId, endpoint } of await window.v1API.nextSteps()) {
    if (areNextStepsSkipped(requestId)) continue;
    const call = `POST ${endpoint}`;
    const rest = await runWithoutDuplicateSteps(requestId, () => carryOutOpenStep(requestId));
    if (rest !== undefined && isLateAnswerCall(call)) tellOutcome(late[call].wish, rest);
  }
};

const receive = async (answered: Answered<ServerCallAnsweredLate>): Promise<void> => {
  const { call, data, requestId, next, about } = answered;
  // The cast is safe, because each entry of `late` takes the answers to its own call. The compiler can't see this.
  const { wish, receive: take, news } = late[call] as unknown as Late<ServerCallAnsweredLate>;
  let outcome: Told = null;
  try {
    outcome = await take(data, { ok: true, data, replayed: true, requestId }, answered);
  } catch (error) {
    // Even if the page can't process the answer, the server has booked the wish, so the player is told that it is done.
    console.error('[late answer]', call, error);
  }
  const rest = typeof outcome === 'object' && outcome ? outcome.rest : null;
  const left = rest ?? (next && (await carryOutOpenStep(requestId))) ?? null;
  if (outcome === true && left === null) tellPlayerWishOutcome(null);
  else tellOutcome(wish, left, news?.(data), outcome ?? about);
};

const receiveLateAnswer = (answer: LateAnswer): void => {
  if (answer.isUnasked) {
    if ('data' in answer) applyServerAnswer(answer.data);
    return;
  }
  if (!('refusal' in answer)) {
    void runWithoutDuplicateSteps(answer.requestId, () => receive(answer));
    return;
  }
  const { wish, refuse } = late[answer.call];
  refuse?.(answer.refusal);
  tellRefusal(wish, answer.refusal, answer.about);
};

/**
 * The names of the wishes that the main process repeats until the server answers. If the server refuses one, the message to the
 * player begins with its name.
 */
const promised: Readonly<Record<ServerCallRefusedLate, TextKey>> = {
  'POST /v1/market/used/purchase': 'cp_tx_ac_buy_used',
  'POST /v1/maintenance/start': 'cp_tx_maintenance',
  'POST /v1/maintenance/cancel': 'cp_tx_maintenance_refund',
};

const tellRefusal = (wish: TextKey | null, code: string, name?: string): void =>
  tell(wish, fill(t('ans_late_refused'), { code }), name);

export const followLateAnswers = (): (() => void) =>
  combineCleanups([
    window.v1API.onLateAnswer(receiveLateAnswer),
    window.v1API.onNextSteps(() => {
      takeUpNextSteps().catch((error) => console.error('[next step]', error));
    }),
    window.v1API.onLateRefusal((call, refusal) => tellRefusal(promised[call], refusal)),
    // When the player signs out, unread messages are dropped, because the next account must not read them.
    callWhenAuthorityPhaseBegins('OFFLINE', forgetWishOutcomes),
  ]);
