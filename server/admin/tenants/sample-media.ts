import { readFile } from 'node:fs/promises';
import { join } from 'node:path';

export type Clip = 'match' | 'phone' | 'quay' | 'track';

/** A silent WebM animation of 15 seconds, and a JPEG still of it. */
export async function sampleClip(clip: Clip): Promise<{ video: Buffer; poster: Buffer }> {
  const read = (extension: string) => readFile(join(import.meta.dirname, 'clips', `${clip}.${extension}`));
  return { video: await read('webm'), poster: await read('jpg') };
}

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
