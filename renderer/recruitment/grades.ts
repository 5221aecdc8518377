/** How grades and roles look and sound when somebody is drawn. */
import type { CSSProperties } from 'react';
import type { EmployeeGrade, EmployeeRole } from '../../rules/records/staff.ts';
import { GRADE_COLOR } from '../looks/gradeColors.ts';
import { playSfx } from '../sound/soundEffects.ts';
import type { TextKey } from '../texts/texts.ts';

interface GradeLook {
  readonly text: TextKey;
  /** As the server draws it for a new company. */
  readonly rate: string;
  /** Of the light behind a person, in percent. */
  readonly glow: number;
  /** A single result enters with a flash, then the person. */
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

/** What the style sheets tint by. */
export const gradeCssVars = (grade: EmployeeGrade): CSSProperties =>
  ({ '--grade': GRADE_COLOR[grade], '--glow': `${GRADES[grade].glow}%` }) as CSSProperties;

export const isHighGrade = (grade: EmployeeGrade): boolean => grade === 'SR' || grade === 'SSR';

export const playRecruitSound = (isHigh = false): void => {
  playSfx(`/sounds/recruit/${isHigh ? 'SR_SSR' : 'R_C'}_chime_recruit.mp3`);
};

interface RoleLook {
  readonly text: TextKey;
  /** Where one looks for him. */
  readonly recruitment: string;
  /** Where he will work. */
  readonly workplace: string;
}

const pictures = '/images/bgimage';

/** In the order of their tabs. */
export const ROLES: Readonly<Record<EmployeeRole, RoleLook>> = {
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

export const roles = Object.keys(ROLES) as EmployeeRole[];
