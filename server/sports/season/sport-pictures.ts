import { sport } from '../../../domain/sports/teams/sport.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { seed } from '../../engine/seeds/seed.ts';

const ball = (fill: string) => `<circle cx="120" cy="120" r="62" fill="${fill}"/>`;
const seams = (colour: string, path: string, more = '') =>
  `<path d="${path}" fill="none" stroke="${colour}" stroke-width="4" stroke-linecap="round" ${more}/>`;
const CURVES = 'M79 76c26 24 26 64 0 88M161 76c-26 24-26 64 0 88';
const DASHED = 'stroke-dasharray="3 8"';

/** By sport: the colour of its ground, and its ball. */
const DRAWINGS: Readonly<Record<string, readonly [ground: string, ball: string]>> = {
  BASKETBALL: ['#23395b', ball('#e8822f') + seams('#3b2212', `M120 59v122M59 120h122${CURVES}`)],
  BASEBALL: ['#a4562b', ball('#f8f5ee') + seams('#c0392b', CURVES, DASHED)],
  SOFTBALL: ['#4b3a7a', ball('#e4ee58') + seams('#c0392b', CURVES, DASHED)],
  CRICKET: ['#d9c58f', ball('#a31f2b') + seams('#f8f5ee', 'M70 155l85-85M85 170l85-85', DASHED)],
  SOCCER: [
    '#1f7a4d',
    `${ball('#f8f5ee')}<path fill="#22262e" d="m120 95 24 17-9 28h-30l-9-28z"/>` +
      seams('#22262e', 'M120 95V60m24 52 33-11m-42 39 20 28m-50-28-20 28m11-56-33-11'),
  ],
  AMERICAN_FOOTBALL: [
    '#2f5d3a',
    '<path fill="#96502a" d="M62 178C52 104 104 52 178 62c10 74-42 126-116 116z"/>' +
      seams('#f8f5ee', 'm98 142 44-44m-43 27 16 16m-3-29 16 16m-3-29 16 16'),
  ],
  GOLF: [
    '#3d7fa8',
    '<ellipse cx="120" cy="178" rx="84" ry="24" fill="#58a55c"/><path fill="#d8402f" d="m112 52 52 20-52 20z"/>' +
      `${seams('#f8f5ee', 'M110 52v124')}<circle cx="148" cy="176" r="9" fill="#f8f5ee"/>`,
  ],
};

const DESCRIPTIONS: Readonly<Record<string, string>> = {
  BASKETBALL: 'Five a side, over four quarters. A basket counts two points, or three from beyond the arc.',
  BASEBALL: 'Nine a side. The teams take turns to bat and to field, and score by running all four bases.',
  SOFTBALL: 'Nine a side on a smaller diamond, with a larger ball that is pitched underarm.',
  CRICKET: 'Eleven a side. One team bats for runs while the other bowls and fields to take its ten wickets.',
  SOCCER: 'Eleven a side, over two halves. Only the goalkeepers may use their hands.',
  AMERICAN_FOOTBALL: 'Eleven a side. The offence has four downs to gain ten yards on its way to the end zone.',
  GOLF: 'Nine or eighteen holes, each played in as few strokes as possible.',
};

/** The sport's ball on a marked ground, wide enough for a match's page. */
export function matchPicture(sportName: string): Buffer {
  const [ground, drawn] = DRAWINGS[sportName]!;
  const markings = 'M24 24h592v312H24zM320 24v312M24 110h84v140H24M616 110h-84v140h84';
  return Buffer.from(
    '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 640 360" width="1280" height="720">' +
      `<path fill="${ground}" d="M0 0h640v360H0z"/>${seams('#f8f5ee', markings, 'opacity=".3"')}` +
      `<circle cx="320" cy="180" r="96" fill="${ground}" stroke="#f8f5ee" stroke-opacity=".3" stroke-width="4"/>` +
      `<g transform="translate(200 60)">${drawn}</g></svg>`,
  );
}

export default seed('pictures of the sports', 32, async ({ work }) => {
  for (const { _id, sport_name, sport_image, description } of await work.records.find(sport)) {
    if (sport_image?.name || !Object.hasOwn(DRAWINGS, sport_name)) continue;
    const [ground, drawn] = DRAWINGS[sport_name]!;
    const frame = 'xmlns="http://www.w3.org/2000/svg" viewBox="0 0 240 240" width="480" height="480"';
    const svg = `<svg ${frame}><path fill="${ground}" d="M0 0h240v240H0z"/>${drawn}</svg>`;
    const { folder, file } = await keepFile(work, sport, { public: true }, 0, Buffer.from(svg), 'svg');
    await work.records.update(sport, _id, {
      sport_image: { file_path: folder, name: file },
      description: description || DESCRIPTIONS[sport_name],
    });
  }
});
