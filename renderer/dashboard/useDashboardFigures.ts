/** Reads earnings and flights from the save when the home screen opens. */
import { useEffect } from 'react';
import { create } from 'zustand';
import { sumEarnings, sumTodaysFlights } from './dashboardFigures.ts';

const MAX_TRANSACTIONS = 2000;
const MAX_FLIGHTS = 500;

/** The store outlives the screen, so that the last figures stay until the new ones are there. */
const useFigures = create(() => ({ earnings: sumEarnings([], new Date()), operations: sumTodaysFlights([], new Date()) }));

const load = async () => {
  const now = new Date();
  const transactions = await window.flightLogAPI.getTransactions(MAX_TRANSACTIONS);
  useFigures.setState({ earnings: sumEarnings(transactions, now) });
  const flights = await window.flightLogAPI.getRecentFlights(MAX_FLIGHTS);
  useFigures.setState({ operations: sumTodaysFlights(flights, now) });
};

export const useDashboardFigures = () => {
  useEffect(() => {
    load().catch((error) => console.warn('[dashboard] figures not read:', error));
  }, []);
  return useFigures();
};
