/** Earnings and flights as the save has them when the home screen opens. */
import { useEffect, useState } from 'react';
import { sumEarnings, sumOperations } from './figures.ts';

const MAX_TRANSACTIONS = 2000;
const MAX_FLIGHTS = 500;

export const useDashboardFigures = () => {
  const [earnings, setEarnings] = useState(() => sumEarnings([], new Date()));
  const [operations, setOperations] = useState(() => sumOperations([], new Date()));

  useEffect(() => {
    let hasLeft = false;
    const load = async () => {
      const now = new Date();
      const transactions = await window.flightLogAPI.getTransactions(MAX_TRANSACTIONS);
      if (hasLeft) return;
      setEarnings(sumEarnings(transactions, now));
      const flights = await window.flightLogAPI.getRecentFlights(MAX_FLIGHTS);
      if (!hasLeft) setOperations(sumOperations(flights, now));
    };
    load().catch((error) => console.warn('[dashboard] figures not read:', error));
    return () => {
      hasLeft = true;
    };
  }, []);

  return { earnings, operations };
};
