/** Sets the company's hub, or moves it to the player's airport. If that isn't possible now, tells the player why. */
import { create } from 'zustand';
import { msfsAirportCode } from '../../../rules/airports/airportCodesInSaveAndSimulator.ts';
import { checkHubEligibility, type HubEligibility } from '../../../rules/company/hubEligibility.ts';
import type { V1Success } from '../../../rules/records/server/callResult.ts';
import type { ServerReplyData } from '../../../rules/records/server/calls.ts';
import { readRefusal } from '../../../rules/serverRefusalReason.ts';
import { bookCash } from '../../state/cashBook.ts';
import { usePlayerStore } from '../../state/playerStore.ts';
import { useAirports } from '../../state/referenceData.ts';
import { isServerReady } from '../../state/serverAndSimulatorStatus.ts';
import { applyServerAnswer, readAnswerData, tellPlayerIfAnswerPending } from '../../state/serverAnswers.ts';
import { settle } from '../../state/settle.ts';
import { formatNumber } from '../../texts/amounts.ts';
import { getIntlLocale } from '../../texts/language.ts';
import { fill, t, textForCount } from '../../texts/texts.ts';
import {
  closeCompanyDialog,
  closeDialogAfterAnswer,
  isCompanyScreenCovered,
  openCompanyDialog,
  useCompanyDialog,
} from '../shownCompanyDialog.ts';

interface HubTransfer {
  /** The message under the hub's card. */
  readonly message: { readonly ok: boolean; readonly text: string } | null;
  /** The error in the dialog that moves the hub. */
  readonly error: string | null;
  readonly isAsking: boolean;
  readonly isMoving: boolean;
}

const atRest: HubTransfer = { message: null, error: null, isAsking: false, isMoving: false };
export const useHubTransfer = create<HubTransfer>(() => atRest);

let fading: ReturnType<typeof setTimeout> | undefined;

const tell = (ok: boolean, text: string, shownMs = 3500): void => {
  clearTimeout(fading);
  useHubTransfer.setState({ message: { ok, text } });
  fading = setTimeout(() => useHubTransfer.setState({ message: null }), shownMs);
};

const computeEligibility = (
  {
    aircraft: fleet,
    hubIcaos,
    currentAirportIcao: currentIcao,
    officeLevel,
    ...player
  }: ReturnType<typeof usePlayerStore.getState>,
  airports: ReturnType<typeof useAirports.getState>,
): HubEligibility => {
  const hubIcao = hubIcaos[0] ?? null;
  return checkHubEligibility({
    fleet,
    hubIcao,
    currentIcao,
    officeLevel,
    balance: player.balance,
    hubTransferUsed: player.hubTransferUsed > 0,
    hubType: airports[hubIcao ?? '']?.type,
    currentType: airports[currentIcao]?.type,
  });
};

export const useHubEligibility = (): HubEligibility => computeEligibility(usePlayerStore(), useAirports());

const readHubEligibility = () => computeEligibility(usePlayerStore.getState(), useAirports.getState());

const isTime = (value: unknown): value is string => typeof value === 'string' && Number.isFinite(Date.parse(value));

const explainCooldown = (until: string): string => {
  const time = new Date(until).toLocaleString(getIntlLocale(), { dateStyle: 'medium', timeStyle: 'short' });
  return fill(t('cp_hub_transfer_cooldown'), { time });
};
const explainBlockingDelivery = (count: number): string =>
  fill(textForCount('cp_hub_purchase_delivery_blocked', count), { count: formatNumber(count) });
export const explainBlockingMaintenance = (count: number): string =>
  fill(textForCount('cp_hub_maintenance_blocked', count), { count: formatNumber(count) });

/** Explains why the server has refused to move the hub. Returns null when the reason isn't one of the three below. */
const readHubBlock = (message: string | undefined): string | null => {
  const { code, available_at, count } = readRefusal({ message });
  if (code === 'HUB_TRANSFER_COOLDOWN' && isTime(available_at)) return explainCooldown(available_at);
  if (typeof count !== 'number' || !Number.isInteger(count) || count < 1) return null;
  if (code === 'HUB_PURCHASE_DELIVERY_IN_PROGRESS') return explainBlockingDelivery(count);
  return code === 'HUB_MAINTENANCE_IN_PROGRESS' ? explainBlockingMaintenance(count) : null;
};

const showBlock = (text: string): void => {
  closeDialogAfterAnswer('hub transfer');
  tell(false, text, 5000);
};

const findBlock = ({ company }: ServerReplyData<'GET /v1/company'>): string | null => {
  const { hub_transfer_available_at: until, purchase_delivery_count, maintenance_aircraft_count } = company;
  if (isTime(until)) return explainCooldown(until);
  if (purchase_delivery_count > 0) return explainBlockingDelivery(purchase_delivery_count);
  const inWorkshop = maintenance_aircraft_count ?? readHubEligibility().maintenanceCount;
  return inWorkshop > 0 ? explainBlockingMaintenance(inWorkshop) : null;
};

/** Opens the dialog that moves the hub, or tells the player why the hub can't be moved now. */
export const handleHubTransferClick = async (): Promise<void> => {
  const { isAsking, isMoving } = useHubTransfer.getState();
  if (isAsking || isMoving || !readHubEligibility().isEligible || !isServerReady()) return;
  useHubTransfer.setState({ isAsking: true, error: null });
  // If the server doesn't answer, the dialog opens anyway, because the server checks again before it moves the hub.
  const block = await readAnswerData(window.v1API.companyState()).then(findBlock, () => null);
  // If the player has left the screen meanwhile, the dialog must not open.
  if (!useHubTransfer.getState().isAsking) return;
  useHubTransfer.setState({ isAsking: false });
  if (block) showBlock(block);
  else if (!isCompanyScreenCovered(useCompanyDialog.getState())) openCompanyDialog('hub transfer');
};

type Moved = ServerReplyData<'POST /v1/hubs/designate'>;

const describeMove = ({ amount, is_refund, icao }: Moved['transfer'], isFirst: boolean): string => {
  const values = { icao: msfsAirportCode(icao), n: formatNumber(amount) };
  if (isFirst) return fill(t('cp_hub_designated'), values);
  if (amount === 0) return fill(t('cp_hub_moved_free'), values);
  return fill(t(is_refund ? 'cp_hub_moved_refund' : 'cp_hub_moved_paid'), values);
};

/**
 * Shows the new hub, and writes the move's price or refund into the ledger. `from` is the earlier hub. It is missing for the
 * first hub, and when the answer came late.
 */
export const receiveHubTransferAnswer = async (data: Moved, answer: V1Success<Moved>, from?: string): Promise<void> => {
  const { amount, is_refund, icao } = data.transfer;
  applyServerAnswer(data);
  const entry = { type: 'HUB_TRANSFER', amount: is_refund ? amount : -amount };
  if (amount)
    await bookCash(answer, { ...entry, description: from ? `${msfsAirportCode(from)} → ${msfsAirportCode(icao)}` : '' });
  closeDialogAfterAnswer('hub transfer');
  tell(true, describeMove(data.transfer, !from && amount === 0));
};

const tellFailure = (text: string): void => {
  useHubTransfer.setState({ error: text });
  tell(false, text);
};

export const handleDesignateHub = async (): Promise<void> => {
  const { maintenanceCount, canDesignate } = readHubEligibility();
  const { hubIcaos, currentAirportIcao } = usePlayerStore.getState();
  const [from] = hubIcaos;
  if (from && maintenanceCount > 0) return showBlock(explainBlockingMaintenance(maintenanceCount));
  if (!canDesignate || !isServerReady() || useHubTransfer.getState().isMoving) return;
  useHubTransfer.setState({ isMoving: true, error: null });
  const move = settle(window.v1API.hubDesignate(currentAirportIcao), {
    done: (data, answer) => receiveHubTransferAnswer(data, answer, from),
    refused: (refusal) => {
      console.warn('[hub] could not move:', refusal.code);
      const block = readHubBlock(refusal.message);
      if (block) showBlock(block);
      else tellFailure(t('cp_hub_err_server'));
    },
    unanswered: (failure) => {
      if (!tellPlayerIfAnswerPending(failure)) tellFailure(t('ans_not_now'));
    },
  });
  await move.finally(() => useHubTransfer.setState({ isMoving: false }));
};

export const closeHubConfirm = (): void => {
  if (!useHubTransfer.getState().isMoving) closeCompanyDialog();
};

export const resetHubTransfer = (): void => {
  clearTimeout(fading);
  useHubTransfer.setState({ message: null, error: null, isAsking: false });
};
