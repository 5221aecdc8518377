import { getLang } from '../texts/language.ts';
import { countryName } from '../weather/countries.ts';

/** The reference data names nationalities in English only; countries have names in every language. */
const COUNTRIES: Readonly<Record<string, string>> = {
  ...{ American: 'US', Argentine: 'AR', Armenian: 'AM', Australian: 'AU', Austrian: 'AT', Bangladeshi: 'BD', Belgian: 'BE' },
  ...{ Bosnian: 'BA', Brazilian: 'BR', British: 'GB', Canadian: 'CA', Chilean: 'CL', Colombian: 'CO', 'Costa Rican': 'CR' },
  ...{ Croatian: 'HR', Cuban: 'CU', Czech: 'CZ', Danish: 'DK', Dutch: 'NL', Egyptian: 'EG', Estonian: 'EE', Ethiopian: 'ET' },
  ...{ Filipino: 'PH', Finnish: 'FI', French: 'FR', Georgian: 'GE', German: 'DE', Ghanaian: 'GH', Greek: 'GR' },
  ...{ Hungarian: 'HU', Icelandic: 'IS', Indian: 'IN', Irish: 'IE', Israeli: 'IL', Italian: 'IT', Ivorian: 'CI', Japanese: 'JP' },
  ...{ Kazakh: 'KZ', Kenyan: 'KE', Korean: 'KR', Latvian: 'LV', Lebanese: 'LB', Luxembourger: 'LU', Mauritian: 'MU' },
  ...{ Mexican: 'MX', Mongolian: 'MN', Moroccan: 'MA', 'New Zealander': 'NZ', Nigerian: 'NG', Norwegian: 'NO', Pakistani: 'PK' },
  ...{
    'Papua New Guinean': 'PG',
    Peruvian: 'PE',
    Polish: 'PL',
    Portuguese: 'PT',
    Samoan: 'WS',
    Scottish: 'GB',
    Senegalese: 'SN',
  },
  ...{ Singaporean: 'SG', 'South African': 'ZA', Spanish: 'ES', 'Sri Lankan': 'LK', Swedish: 'SE', Swiss: 'CH', Taiwanese: 'TW' },
  ...{ Thai: 'TH', Tongan: 'TO', Turkish: 'TR', Ukrainian: 'UA', Uruguayan: 'UY', Vietnamese: 'VN', Welsh: 'GB' },
};

export const nameNationality = (nationality: string): string => {
  const country = getLang() === 'en' ? undefined : COUNTRIES[nationality];
  return country ? countryName(country) : nationality;
};
