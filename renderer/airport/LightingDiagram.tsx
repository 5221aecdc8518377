import type { SimulatorRunway, SimulatorRunwayEnd } from '../../rules/records/simulatorMessages.ts';
import { formatVisualGuidance, uniqueGuidance } from './airportAndRunwayTexts.ts';
import { approachLightPoints, listGlidePathLamps, RUNWAY_CENTRE_Y, RUNWAY_LIGHT_X } from './runwayLightLayout.ts';
import './lightingDiagram.css';

const ApproachLights = ({ name }: { readonly name: string | undefined }) => {
  // Where a crossbar meets the centre line, both have a lamp. Only one of them is drawn.
  const lamps = [...new Map(approachLightPoints(name).map((lamp) => [`${lamp.x} ${lamp.y}`, lamp]))];
  const isRail = name?.toUpperCase() === 'RAIL';
  return (
    <g>
      <text x={18} y={18}>
        {name ?? 'None'}
      </text>
      {lamps.length === 0 && <path className="absent" d={`M24 ${RUNWAY_CENTRE_Y}H198`} />}
      {lamps.map(([place, { x, y, color }]) => (
        <circle key={place} className={color} cx={x} cy={y} r={isRail ? 3.1 : 2.3} />
      ))}
      {isRail && <path className="rail" d={`M28 ${RUNWAY_CENTRE_Y}H198`} />}
    </g>
  );
};

const intensities = ['Low', 'Medium', 'High'];

const RunwayLamps = ({ intensity, rows }: { readonly intensity: string; readonly rows: readonly number[] }) =>
  intensities.includes(intensity) &&
  rows.flatMap((y) =>
    RUNWAY_LIGHT_X.map((x) => <circle key={`${x} ${y}`} className={`white ${intensity.toLowerCase()}`} cx={x} cy={y} r={2.4} />),
  );

type Lights = Pick<SimulatorRunway, 'centerlineLights' | 'edgeLights'>;

const Runway = ({ label, centerlineLights, edgeLights }: Lights & { readonly label: string }) => (
  <g>
    <rect className="asphalt" x={210} y={38} width={252} height={54} rx={2} />
    <path className="marks" d="M230 44V58M240 44V58M250 44V58M260 44V58" />
    <path className="marks" d={[286, 326, 366, 406, 446].map((x) => `M${x} ${RUNWAY_CENTRE_Y}h12`).join('')} />
    <RunwayLamps intensity={centerlineLights} rows={[RUNWAY_CENTRE_Y]} />
    <RunwayLamps intensity={edgeLights} rows={[39, 91]} />
    <text className="label" transform={`translate(225 ${RUNWAY_CENTRE_Y}) rotate(90)`}>
      {label}
    </text>
  </g>
);

const GuidanceSystem = ({ type, isCompact }: { readonly type: string; readonly isCompact: boolean }) => {
  const lamps = listGlidePathLamps(type);
  const line = isCompact ? 20 : 47;
  const firstRow = isCompact ? 20 : 35;
  return (
    <>
      <text>{type}</text>
      {lamps?.map(({ row, column, isRed }) => (
        <circle
          key={`${row} ${column}`}
          className={isRed ? 'red' : 'white'}
          cx={12 + 20 * column}
          cy={firstRow + 15 * row}
          r={6}
        />
      ))}
      {!lamps &&
        (type.toUpperCase() === 'TRI-COLOR' ? (
          <circle className="three-colors" cx={22} cy={isCompact ? 20 : 47} r={8} />
        ) : (
          <path className="absent" d={`M4 ${line}H110`} />
        ))}
    </>
  );
};

const VisualGuidance = ({ vasi }: { readonly vasi: string | undefined }) => {
  const types = uniqueGuidance(vasi);
  const isCompact = types.length > 1;
  if (types.length === 0) {
    return (
      <g>
        <text x={488} y={18}>
          None
        </text>
        <path className="absent" d={`M492 ${RUNWAY_CENTRE_Y}H598`} />
      </g>
    );
  }
  // There is room for only two systems of guidance lights, such as PAPI.
  return types.slice(0, 2).map((type, place) => (
    <g key={type} transform={`translate(488 ${18 + 48 * place})${isCompact ? ' scale(0.75)' : ''}`}>
      <GuidanceSystem type={type} isCompact={isCompact} />
    </g>
  ));
};

interface Props extends Lights {
  readonly runwayLabel: string;
  readonly end: SimulatorRunwayEnd;
}

/** Draws the lights at one end of a runway, as seen from above. */
export const RunwayLightingDiagram = ({ runwayLabel, end: { approachLights, vasi }, ...lights }: Props) => (
  <svg
    className="lighting-diagram"
    viewBox="0 0 620 112"
    role="img"
    aria-label={`RWY ${runwayLabel}: ${approachLights ?? 'None'}, ${formatVisualGuidance(vasi)}`}
  >
    <linearGradient id="three-colors">
      <stop offset="33%" stopColor="#ff5a4f" />
      <stop offset="34%" stopColor="#ffc24a" />
      <stop offset="66%" stopColor="#ffc24a" />
      <stop offset="67%" stopColor="#58d68d" />
    </linearGradient>
    <ApproachLights name={approachLights} />
    <Runway label={runwayLabel} {...lights} />
    <VisualGuidance vasi={vasi} />
  </svg>
);
