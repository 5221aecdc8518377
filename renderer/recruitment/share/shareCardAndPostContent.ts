/** Prepares the share card, which presents a new employee on social networks, and the text of the post. */
import type { Language } from '../../../rules/records/columnTypes.ts';
import type { EmployeeGrade, MasterEmployee } from '../../../rules/records/staff.ts';
import { GRADE_COLOR } from '../../looks/employeeGradeColours.ts';
import { getLang } from '../../texts/language.ts';
import { getEmpName } from '../../texts/staffAndItemNames.ts';
import { t } from '../../texts/texts.ts';
import { ROLE_TEXTS_AND_BACKGROUNDS } from '../gradeAndRoleLooks.ts';

export interface RecruitmentShareCard {
  readonly name: string;
  readonly companyName: string;
  readonly role: string;
  readonly grade: EmployeeGrade;
  readonly gradeColor: string;
  /** The language of the texts, which also decides on the fonts and on the line breaks in the headline. */
  readonly language: Language;
  readonly headline: string;
  readonly background: string;
  readonly portrait: string;
}

export const WEB_SITE = 'wingloom.example';
const HASHTAG = '#Wingloom';

export const createShareCard = (employee: MasterEmployee, portrait: string, companyName: string): RecruitmentShareCard => ({
  companyName,
  portrait,
  grade: employee.grade,
  gradeColor: GRADE_COLOR[employee.grade],
  name: getEmpName(employee) ?? '',
  role: t(ROLE_TEXTS_AND_BACKGROUNDS[employee.role].text),
  language: getLang(),
  headline: t('share_recruit_headline'),
  background: ROLE_TEXTS_AND_BACKGROUNDS[employee.role].workplace,
});

export const recruitmentSharePost = ({ headline, grade, name }: RecruitmentShareCard): string =>
  `${headline} ${grade} ${name}\nhttps://${WEB_SITE}/\n${HASHTAG}`;
