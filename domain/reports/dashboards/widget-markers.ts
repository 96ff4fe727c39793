/** Widgets that run on the page, by the exact HTML that stands for each. */
export const LIVE_MARKERS = {
  cheers: '<span type="cheers"></span><p></p>',
  bpm: '<span type="bpm"></span>',
  vantro: '<span type="vantro"></span><p></p>',
  share: '<span type="share"></span><p></p>',
  ads: '<span type="Ads"></span><p></p>',
  lumora: '<span type="lumora"></span><p></p>',
  leaderboard: '<span type="leaderboard"></span><p></p>',
  stars: '<span type="stars"></span><p></p>',
  webtotalhr: '<span type="webtotalhr"></span><p></p>',
  whistle: '<div type="whistle"></div>',
} as const;

/** Widgets that draw all rows of their query. */
export const RESULT_MARKERS = {
  bar: '<span type="bar"></span>',
  line: '<span type="line"></span>',
  pie: '<span type="pie"></span>',
  table: '<span type="table"></span>',
  top: '<span type="top"></span>',
  map: '<span type="map"></span>',
} as const;

/** To be given the address of a site. */
export const EMPTY_FRAME = '<iframe src="https://"></iframe>';

/** Where the HTML is one frame and nothing else, the site that it shows. Its other attributes count for nothing. */
export const framedAddress = (html: string): string | undefined =>
  /^<iframe\s(?:[^<>]*\s)?src="(https?:\/\/[^"<>\s]+)"[^<>]*><\/iframe>$/i
    .exec(html.trim())?.[1]
    ?.replaceAll('&amp;', '&');

const kindIn = <Kind extends string>(markers: Readonly<Record<Kind, string>>, html: string | undefined) =>
  (Object.keys(markers) as Kind[]).find((kind) => markers[kind] === html);

export type LiveKind = keyof typeof LIVE_MARKERS;
export const liveKindOf = (html: string | undefined) => kindIn(LIVE_MARKERS, html);
export const resultKindOf = (html: string | undefined) => kindIn(RESULT_MARKERS, html);
