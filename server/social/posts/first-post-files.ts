const SAMPLES_PER_SECOND = 8000;
const SECONDS_PER_NOTE = 0.45;

/** A WAV file of a tune, given in semitones above middle C. */
export function tune(notes: readonly number[]): Buffer {
  const length = SAMPLES_PER_SECOND * SECONDS_PER_NOTE;
  const samples = Uint8Array.from({ length: notes.length * length }, (_, i) => {
    const pitch = 261.63 * 2 ** (notes[Math.floor(i / length)]! / 12);
    const fading = 1 - (i % length) / length;
    return 128 + 70 * fading * Math.sin((2 * Math.PI * pitch * (i % length)) / SAMPLES_PER_SECOND);
  });
  const header = Buffer.from('RIFF....WAVEfmt ....................data....', 'latin1');
  // The sizes, then PCM with one channel, its rates, and 8 bits per sample.
  const fields = {
    4: 36 + samples.length,
    16: 16,
    20: 0x1_0001,
    24: SAMPLES_PER_SECOND,
    28: SAMPLES_PER_SECOND,
    32: 0x8_0001,
    40: samples.length,
  };
  for (const [offset, value] of Object.entries(fields)) header.writeUInt32LE(value, Number(offset));
  return Buffer.concat([header, samples]);
}

/** A PDF file of one page with these lines of plain ASCII. */
export function leaflet(lines: readonly string[]): Buffer {
  const text = `BT /F1 14 Tf 24 TL 72 770 Td ${lines.map((line) => `(${line}) '`).join(' ')} ET`;
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ];
  let body = '%PDF-1.4\n';
  let index = 'xref\n0 6\n0000000000 65535 f \n';
  for (const [i, object] of objects.entries()) {
    index += `${String(body.length).padStart(10, '0')} 00000 n \n`;
    body += `${i + 1} 0 obj\n${object}\nendobj\n`;
  }
  return Buffer.from(`${body}${index}trailer\n<< /Size 6 /Root 1 0 R >>\nstartxref\n${body.length}\n%%EOF\n`);
}
