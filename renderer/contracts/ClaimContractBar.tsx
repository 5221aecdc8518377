import { useRef, useState } from 'react';
import type { CompetitiveContract } from '../../rules/records/competitiveContracts.ts';
import { useMissionStore } from '../state/missionStore.ts';
import { useServerOnline } from '../state/serverAndSimulatorStatus.ts';
import { type UnansweredContractClaim, useUnansweredContractClaim } from '../state/unansweredContractClaim.ts';
import { tellPlayerWishOutcome } from '../state/wishOutcomes.ts';
import { fill, t } from '../texts/texts.ts';
import { claimantText } from './claimantText.ts';
import { type ClaimOutcome, claimContractForCompany, toContractClaimId } from './claimContractForCompany.ts';
import type { ContractDetails } from './useContractDetails.ts';

interface Props {
  readonly contract: CompetitiveContract;
  readonly details: ContractDetails;
  readonly onActivate: () => void;
}

const refusalText = (code: string): string =>
  code === 'ALREADY_CLAIMED' ? t('cmp_claimed_first') : fill(t('cmp_claim_failed'), { code });

const problemOf = (
  outcome: ClaimOutcome | null,
  unansweredClaim: UnansweredContractClaim['state'],
  mayClaim: boolean,
): string | null => {
  if (outcome?.kind === 'refused') return refusalText(outcome.code);
  if (outcome?.kind !== 'unanswered') return null;
  if (unansweredClaim !== 'none') return t('cmp_claim_unanswered');
  return mayClaim ? t('cmp_claim_again') : null;
};

/** Shows the button that claims the contract. While the player can't claim it, the bar says why. */
export const ClaimContractBar = ({ contract, details, onActivate }: Props) => {
  const { ends, hasFailed, assigned, isEligible, misfit, isOpen } = details;
  const isOnline = useServerOnline();
  const bar = useRef<HTMLElement>(null);
  const isFlying = useMissionStore(({ activeMission }) => activeMission !== null);
  // The store keeps this id, so that a claim under way is still shown when the player has left this screen and come back.
  const inFlightId = useMissionStore(({ acceptanceInFlightId }) => acceptanceInFlightId);
  const isClaiming = inFlightId === toContractClaimId(contract);
  const unansweredClaim = useUnansweredContractClaim(({ state }) => state);
  const [outcome, setOutcome] = useState<ClaimOutcome | null>(null);
  const claim = async () => {
    if (!ends || !assigned) return;
    setOutcome(null);
    const ended = await claimContractForCompany(contract, assigned.id, ends);
    setOutcome(ended);
    if (ended.kind === 'claimed') onActivate();
    // If the player has left this screen by now, a dialog reports the refusal.
    else if (ended.kind === 'refused' && !bar.current?.checkVisibility()) tellPlayerWishOutcome(refusalText(ended.code));
  };
  const obstacle =
    problemOf(outcome, unansweredClaim, isOpen && !isFlying) ??
    (hasFailed ? fill(t('cmp_claim_failed'), { code: 'LOAD_FAILED' }) : null);
  return (
    <footer ref={bar}>
      <div>
        {misfit && <p className="quiet-warning lines">⚠ {t(misfit)}</p>}
        {obstacle && (
          <p className="error" role="alert">
            ⚠ {obstacle}
          </p>
        )}
        {!isOpen && !isClaiming && (
          <p className="quiet-warning">
            ⚠ {[t('cmp_unavailable'), contract.claimant_company_name && claimantText(contract)].filter(Boolean).join(' · ')}
          </p>
        )}
        {isFlying && !isClaiming && <p className="quiet-warning">⚠ {t('mds_already_active')}</p>}
        {inFlightId !== null && !isClaiming && <p className="hint">{t('mds_other_accepting')}</p>}
        {!isOnline && <p className="hint">{t('hud_server_offline_hint')}</p>}
      </div>
      <button
        type="button"
        className="primary"
        disabled={!isOpen || !isEligible || !ends || inFlightId !== null || isFlying}
        onClick={claim}
      >
        {t(isClaiming ? 'cmp_claiming' : 'cmp_claim')}
      </button>
    </footer>
  );
};
