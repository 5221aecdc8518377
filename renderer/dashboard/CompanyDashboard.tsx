import { useMissionStore } from '../state/missionStore.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { formatNumber } from '../texts/amounts.ts';
import { t, textForCount } from '../texts/texts.ts';
import { DashboardMoney } from './DashboardMoney.tsx';
import './dashboard.css';
import { countFleet, fmtFlightTime } from './dashboardFigures.ts';
import { useDashboardFigures } from './useDashboardFigures.ts';

/** Shows what the company earned, what its aircraft are doing, and how much it flew today. */
export const CompanyDashboard = () => {
  const { earnings, operations } = useDashboardFigures();
  const fleet = usePlayerStore((store) => store.aircraft);
  const mission = useMissionStore((store) => store.activeMission);
  const phase = useMissionStore((store) => store.phase);
  const { flying, standby, maint } = countFleet(fleet, mission, phase);

  return (
    <section className="dashboard" data-panel="dashboard" aria-labelledby="dashboard-title">
      <h2 id="dashboard-title">{t('main_dash_title')}</h2>
      <dl>
        <div>
          <dt>{t('main_dash_today')}</dt>
          <dd>
            <DashboardMoney amount={earnings.today} />
          </dd>
        </div>
        <div>
          <dt>{t('main_dash_week')}</dt>
          <dd>
            <DashboardMoney amount={earnings.week} />
          </dd>
        </div>
        <div className="listed">
          <dt>{t('main_dash_fleet')}</dt>
          <dd>
            {t('main_dash_flying')} <b>{flying}</b>
          </dd>
          <dd>
            {t('main_dash_standby')} <b>{standby}</b>
          </dd>
          <dd>
            {t('main_dash_maint')} <b>{maint}</b>
          </dd>
        </div>
        <div className="listed">
          <dt>{t('main_dash_ops')}</dt>
          <dd>
            <b>{operations.flights}</b>
            {textForCount('main_dash_flights_unit', operations.flights)}
          </dd>
          <dd>{formatNumber(Math.round(operations.distNm))} NM</dd>
          <dd>{fmtFlightTime(operations.timeMin)}</dd>
        </div>
      </dl>
    </section>
  );
};
