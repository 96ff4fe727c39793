export interface BannerStory {
  readonly name: string;
  readonly slogan: string;
  readonly colour: string;
}

/** A banner of any size: an emblem with the sponsor's name, and the slogan where there is room for it. */
export function drawBanner({ name, slogan, colour }: BannerStory, [width, height]: readonly [number, number]): string {
  const isWide = width > height * 2;
  const unit = isWide ? height : height / 2;
  const middle = isWide ? height / 2 : height * 0.36;
  const [x, anchor] = isWide ? [height * 1.1, 'start'] : [width / 2, 'middle'];
  const emblem = isWide ? height / 2 : width / 2;
  const text = (y: number, size: number, weight: number, words: string) =>
    `<text x="${x}" y="${y}" font-size="${size}" font-weight="${weight}" text-anchor="${anchor}" fill="#fff" font-family="system-ui, sans-serif">${words}</text>`;
  const words = isWide
    ? text(height * 0.48, height * 0.3, 700, name) + text(height * 0.78, height * 0.2, 400, slogan)
    : text(height * 0.76, width * 0.1, 700, name) + text(height * 0.88, width * 0.055, 400, slogan);
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}"><rect width="${width}" height="${height}" fill="${colour}"/><circle cx="${emblem}" cy="${middle}" r="${unit * 0.32}" fill="#fff"/><path d="M${emblem - unit * 0.16} ${middle + unit * 0.12}l${unit * 0.16}-${unit * 0.28} ${unit * 0.16} ${unit * 0.28}z" fill="${colour}"/>${words}</svg>`;
}
