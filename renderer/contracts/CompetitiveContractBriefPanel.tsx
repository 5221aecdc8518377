import type { CompetitiveContract, ContractAirport } from '../../rules/records/competitiveContracts.ts';
import { t } from '../texts/texts.ts';
import { FactRow } from '../widgets/FactRow.tsx';
import './contractDetail.css';
import { renderCompetitiveScenarioBrief } from './contractStory.ts';

const placeOf = ({ icao, name, city }: ContractAirport) => ({ icao, name, municipality: city });

/** Shows who asks for the flight, what is carried, and why. */
const CompetitiveContractBriefPanel = ({ contract }: { readonly contract: CompetitiveContract }) => {
  const { client, payload, body } = renderCompetitiveScenarioBrief({
    templateId: contract.template_id,
    generationVarsJson: contract.generation_vars_json,
    missionType: contract.mission_type,
    depAirport: placeOf(contract.dep_airport),
    arrAirport: placeOf(contract.arr_airport),
  });
  return (
    <section className="contract-brief panel">
      <h2>{t('cmp_scenario_summary_title')}</h2>
      <dl>
        <FactRow name={t('cmp_scenario_client_label')}>{client}</FactRow>
        <FactRow name={t('cmp_scenario_payload_label')}>{payload}</FactRow>
        <div className="story">
          <dt>{t('cmp_scenario_title')}</dt>
          <dd className="lines">{body}</dd>
        </div>
      </dl>
    </section>
  );
};

export default CompetitiveContractBriefPanel;
