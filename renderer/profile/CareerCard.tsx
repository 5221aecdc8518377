import { useEffect, useState } from 'react';
import { getOverallGrade, type OverallGrade } from '../../rules/flight/overallGrade.ts';
import { toTintStyle } from '../looks/tintStyle.ts';
import { usePlayerStore } from '../state/playerStore.ts';
import { dollars, formatNumber } from '../texts/amounts.ts';
import { t, textForCount } from '../texts/texts.ts';
import { FactRow } from '../widgets/FactRow.tsx';
import { ProfileCardDetailsButton } from './ProfileCardDetailsButton.tsx';
import './career.css';
import { type CareerHighlights, loadCareerHighlights } from './careerHighlights.ts';
import { formatCareerDuration } from './flightTexts.ts';

const OVERALL_COLOR: Readonly<Record<OverallGrade, string>> = {
  S: '#f5c518',
  A: '#e67e22',
  B: '#4a90d9',
  C: '#8ba0b8',
  D: '#e74c3c',
  '—': '#aaa',
};

const Totals = () => {
  const { totalFlights, totalFlightTime, totalDistanceNm, totalLandingFpm, totalLandingCount } = usePlayerStore(
    ({ careerStats }) => careerStats,
  );
  const grade = getOverallGrade(totalLandingFpm, totalLandingCount);
  return (
    <dl className="totals">
      <FactRow name={t('cs_total_flights')}>
        {formatNumber(totalFlights)}
        <small>{textForCount('cs_flights_unit', totalFlights)}</small>
      </FactRow>
      <FactRow name={t('cs_total_time')}>{formatCareerDuration(totalFlightTime)}</FactRow>
      <FactRow name={t('cs_total_distance')}>
        {formatNumber(Math.round(totalDistanceNm))}
        <small>nm</small>
      </FactRow>
      <FactRow name="Overall">
        <b className="overall" style={toTintStyle(OVERALL_COLOR[grade])}>
          {grade}
        </b>
      </FactRow>
    </dl>
  );
};

const earned = (amount: number): string => (amount > 0 ? dollars(Math.round(amount)) : '—');

const Details = ({ records }: { readonly records: Partial<CareerHighlights> }) => {
  const { bestSingleEarnings, bestDistanceNm, totalEarnings } = usePlayerStore(({ careerStats }) => careerStats);
  const { topAirport, topAircraft, longestFlight, bestEarning, aircraftTypeCount } = records;
  return (
    <dl className="records">
      <FactRow name={t('cs_most_visited')}>
        {topAirport ? `${topAirport.arr} (${topAirport.cnt}${textForCount('cs_flights_unit', topAirport.cnt)})` : '—'}
      </FactRow>
      <FactRow name={t('cs_best_earning')}>{earned(Math.max(bestEarning ?? 0, bestSingleEarnings))}</FactRow>
      <FactRow name={t('cs_fav_aircraft')}>{topAircraft?.display_name ?? '—'}</FactRow>
      <FactRow name={t('cs_aircraft_flown')}>
        {aircraftTypeCount === undefined
          ? '—'
          : `${formatNumber(aircraftTypeCount)}${textForCount('cs_aircraft_types_unit', aircraftTypeCount)}`}
      </FactRow>
      <FactRow name={t('cs_longest_flight')}>
        {longestFlight ? `${longestFlight.dep}→${longestFlight.arr}` : '—'}
        <small>{bestDistanceNm > 0 ? `(${formatNumber(Math.round(bestDistanceNm))}nm)` : '—'}</small>
      </FactRow>
      <FactRow name={t('cs_total_earnings')}>{earned(totalEarnings)}</FactRow>
    </dl>
  );
};

/** Shows the totals and the records of the player's career. */
export const CareerCard = () => {
  const visited = usePlayerStore(({ visitedAirports }) => visitedAirports.length);
  const [isOpen, setIsOpen] = useState(false);
  const [records, setRecords] = useState<Partial<CareerHighlights>>({});
  useEffect(() => loadCareerHighlights((found) => setRecords((known) => ({ ...known, ...found }))), []);
  return (
    <section className="panel career-card">
      <h2>✈️ Career Stats</h2>
      <Totals />
      {isOpen && <Details records={records} />}
      <footer>
        <p>
          {t('cs_visited_airports')}
          <b>
            {visited}
            {textForCount('cs_airports_unit', visited)}
          </b>
        </p>
        <ProfileCardDetailsButton of="Career Stats" isOpen={isOpen} onClick={() => setIsOpen(!isOpen)}>
          {t(isOpen ? 'common_collapse' : 'common_expand_detail')}
        </ProfileCardDetailsButton>
      </footer>
    </section>
  );
};
