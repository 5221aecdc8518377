import { type CSSProperties, useState } from 'react';
import type { EmployeeGrade } from '../../rules/records/staff.ts';
import { GRADES } from './gradeAndRoleLooks.ts';

/** Shows sparks that fly apart from the middle of the window, once. */
export const GachaParticles = ({ grade }: { readonly grade: EmployeeGrade }) => {
  const { sparks: count, sparkColor } = GRADES[grade];
  const [sparks] = useState(() =>
    Array.from({ length: count }, (_, index) => ({
      '--angle': `${(360 / count) * index}deg`,
      '--distance': `${100 + Math.random() * 60}px`,
      '--delay': `${Math.random() * 0.2}s`,
    })),
  );
  return (
    <div className="sparks" style={{ '--spark': sparkColor } as CSSProperties}>
      {sparks.map((spark) => (
        <i key={spark['--angle']} style={spark as CSSProperties} />
      ))}
    </div>
  );
};
