/** Code 39: a character's place in its row chooses the two wide bars, and its row the wide gap. */
const ROWS = ['UVWXYZ-. *', '1234567890', 'ABCDEFGHIJ', 'KLMNOPQRST'];
const BARS = ['10001', '01001', '11000', '00101', '10100', '01100', '00011', '10010', '01010', '00110'];
const [NARROW, WIDE, MARGIN] = [2, 5, 24];

const svg = (width: number, height: number, content: string) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${width}" height="${height}" font-family="system-ui, sans-serif" text-anchor="middle">${content}</svg>`;

export function drawBarcode(code: string): string {
  let x = MARGIN;
  let path = '';
  for (const character of `*${code}*`) {
    const row = ROWS.findIndex((one) => one.includes(character));
    for (const [place, isWide] of [...BARS[ROWS[row]!.indexOf(character)]!].entries()) {
      const width = isWide === '1' ? WIDE : NARROW;
      path += `M${x} 16h${width}v96h-${width}z`;
      x += width + (place === row ? WIDE : NARROW);
    }
  }
  const width = x + MARGIN;
  const words = `<text x="${width / 2}" y="136" font-size="16" letter-spacing="3">${code}</text>`;
  return svg(width, 150, `<rect width="${width}" height="150" fill="#fff"/><path d="${path}"/>${words}`);
}

export const drawVoucher = (headline: string, code: string, colour: string): string =>
  svg(
    480,
    300,
    `<rect width="480" height="300" fill="${colour}"/><rect x="20" y="20" width="440" height="260" rx="16" fill="none" stroke="#fff" stroke-width="3" stroke-dasharray="10 8"/><text x="240" y="155" font-size="64" font-weight="700" fill="#fff">${headline}</text><text x="240" y="215" font-size="26" letter-spacing="4" fill="#fff">${code}</text>`,
  );
