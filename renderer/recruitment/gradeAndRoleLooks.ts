/** Defines how the results of a recruitment look and sound, by grade and role. */
import type { CSSProperties } from 'react';
import type { EmployeeGrade, EmployeeRole } from '../../rules/records/staff.ts';
import { GRADE_COLOR } from '../looks/employeeGradeColours.ts';
import { playSfx } from '../sound/soundEffects.ts';
import type { TextKey } from '../texts/texts.ts';

interface GradeLook {
  readonly text: TextKey;
  /** The probability of drawing this grade, before skills and the player's level change it. */
  readonly rate: string;
  /** The strength of the light behind a person, in percent. */
  readonly glow: number;
  /** How long a flash covers the result of a single draw, in milliseconds. After that, the person takes `cardMs` to appear. */
  readonly flashMs: number;
  readonly cardMs: number;
  readonly sparks: number;
  readonly sparkColor?: string;
}

export const GRADES: Readonly<Record<EmployeeGrade, GradeLook>> = {
  C: { text: 'gacha_grade_c', rate: '65.70%', glow: 28, flashMs: 0, cardMs: 400, sparks: 0 },
  R: { text: 'gacha_grade_r', rate: '30.80%', glow: 40, flashMs: 200, cardMs: 600, sparks: 0 },
  SR: { text: 'gacha_grade_sr', rate: '3%', glow: 55, flashMs: 400, cardMs: 800, sparks: 10, sparkColor: '#9b59b6' },
  SSR: { text: 'gacha_grade_ssr', rate: '0.5%', glow: 75, flashMs: 400, cardMs: 1000, sparks: 20, sparkColor: '#f0c040' },
};

/** Returns the CSS variables with the colour and the glow of a grade. */
export const gradeCssVars = (grade: EmployeeGrade): CSSProperties =>
  ({ '--grade': GRADE_COLOR[grade], '--glow': `${GRADES[grade].glow}%` }) as CSSProperties;

export const isHighGrade = (grade: EmployeeGrade): boolean => grade === 'SR' || grade === 'SSR';

export const playRecruitSound = (isHigh = false): void => {
  playSfx(`/sounds/recruit/${isHigh ? 'SR_SSR' : 'R_C'}_chime_recruit.mp3`);
};

interface RoleLook {
  readonly text: TextKey;
  /** The background of the screen on which the player chooses this role. */
  readonly recruitment: string;
  /** The background behind a drawn employee of this role. */
  readonly workplace: string;
}

const pictures = '/images/bgimage';

/** The roles, in the order of their tabs. */
export const ROLE_TEXTS_AND_BACKGROUNDS: Readonly<Record<EmployeeRole, RoleLook>> = {
  PILOT: {
    text: 'gacha_role_pilot',
    recruitment: `${pictures}/recruit/recruit_pilot_bg.jpg`,
    workplace: `${pictures}/result/result_pilot.png`,
  },
  DISPATCHER: {
    text: 'gacha_role_dispatcher',
    recruitment: `${pictures}/recruit/recruit_dispatcher_bg.jpg`,
    workplace: `${pictures}/result/result_dispatcher.png`,
  },
  MECHANIC: {
    text: 'gacha_role_mechanic',
    recruitment: `${pictures}/recruit/recruit_mechanic_bg.jpg`,
    workplace: `${pictures}/result/result_mechanic.png`,
  },
  HR: {
    text: 'gacha_role_hr',
    recruitment: `${pictures}/recruit/recruit_administration_bg.jpg`,
    workplace: `${pictures}/result/result_operation.png`,
  },
};

export const recruitableRoles = Object.keys(ROLE_TEXTS_AND_BACKGROUNDS) as EmployeeRole[];
