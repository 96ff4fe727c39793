/**
 * Draws the surroundings of the building as one SVG string, twice as wide as it is high. Hills,
 * trees and building all take their height from HORIZON, and later shapes cover earlier ones, so
 * the order in the template is the order of depth. Clouds and trees stay clear of the left and
 * right edges, where the picture joins itself.
 */
const [WIDTH, HEIGHT, HORIZON] = [4096, 2048, 1100];

const times = (count: number, draw: (i: number) => string) => Array.from({ length: count }, (_, i) => draw(i)).join('');

/** Whole waves only, so that the two ends of the picture meet. */
function hills(height: number, waves: number, fill: string): string {
  // Uses 129 points for 128 steps of 32, so the last one lands on x = 4096. For hills(56, 3, ...)
  // both ends come out at y = 985.
  const ridge = times(129, (i) => {
    const turn = (i / 128) * 2 * Math.PI;
    // The waves add up to between 2/3 and 10/3, so the ridge never dips below the horizon.
    return `L${i * 32} ${Math.round(HORIZON - height * (2 + Math.sin(turn * waves) + Math.sin(turn * 7 + waves) / 3))}`;
  });
  return `<path d="M0 ${HORIZON}${ridge}V${HORIZON}z" fill="${fill}"/>`;
}

/**
 * Larger trees have their foot further below the horizon, which makes them look nearer.
 */
const tree = (x: number, size: number) =>
  `<g transform="translate(${x} ${HORIZON + size * 30}) scale(${size})"><path d="M-6 0h12v-70h-12z" fill="#7c5a3c"/>` +
  '<circle cy="-110" r="58" fill="#4f9a5b"/><circle cx="-16" cy="-126" r="32" fill="#6db576"/></g>';

const cloud = (x: number, y: number) =>
  `<g transform="translate(${x} ${y})" fill="#fff"><rect width="240" height="50" rx="25"/><circle cx="90" cy="4" r="42"/><circle cx="150" cy="12" r="32"/></g>`;

/** The forecourt all round, as an equirectangular picture with the building straight ahead. */
export function panoramaOf(name: string, colour: string): string {
  // Two rows of twelve, centred on x = 0. The door is drawn later and covers the two middle
  // windows of the lower row.
  const windows = times(
    24,
    (i) => `<rect x="${-372 + (i % 12) * 64}" y="${i < 12 ? -200 : -100}" width="40" height="56"/>`,
  );
  // Trees 7 and 8 are left out, as they would stand in front of the building's middle.
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${WIDTH}" height="${HEIGHT}" font-family="sans-serif" text-anchor="middle">
<linearGradient id="sky" x2="0" y2="1"><stop stop-color="#5aa2e6"/><stop offset="1" stop-color="#e3f2fd"/></linearGradient>
<rect width="${WIDTH}" height="${HORIZON}" fill="url(#sky)"/>${times(7, (i) => cloud(120 + i * 570, 660 + (i % 3) * 60))}
${hills(56, 3, '#a9cbc0')}${hills(28, 5, '#8dbf94')}<rect y="${HORIZON}" width="${WIDTH}" height="${HEIGHT}" fill="#a8d39a"/>
<path d="M1988 ${HORIZON}h120L2400 1450H${WIDTH}V${HEIGHT}H0V1450h1696z" fill="#e7e2d8"/>
<g transform="translate(${WIDTH / 2} ${HORIZON})"><rect x="-400" y="-230" width="800" height="232" fill="#f1f5f9"/>
<rect x="-416" y="-286" width="832" height="60" fill="${colour}"/><g fill="#8fc3e8">${windows}</g>
<rect x="-56" y="-108" width="112" height="110" fill="${colour}"/><text y="-244" font-size="34" font-weight="700" fill="#fff">${name}</text></g>
${times(16, (i) => (i === 7 || i === 8 ? '' : tree(128 + i * 256, 1 + (i % 3) * 0.3)))}</svg>`;
}
