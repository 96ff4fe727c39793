import { open } from 'node:fs/promises';
import type { IncomingFile } from './incoming-files.ts';

/** Detects a file's type from its first bytes; names and declared types are untrusted. */
export interface FileKind {
  readonly extension: string;
  readonly kind: 'image' | 'video' | 'audio' | 'document';
}

type Signature = [offset: number, bytes: string, extension: string, kind: FileKind['kind']];

const SIGNATURES: readonly Signature[] = [
  [0, '\x89PNG\r\n\x1a\n', 'png', 'image'],
  [0, '\xff\xd8\xff', 'jpg', 'image'],
  [0, 'GIF8', 'gif', 'image'],
  [8, 'WEBP', 'webp', 'image'],
  [8, 'WAVE', 'wav', 'audio'],
  [4, 'ftypqt', 'mov', 'video'],
  [4, 'ftypM4A', 'm4a', 'audio'],
  [4, 'ftypavif', 'avif', 'image'],
  [4, 'ftyphei', 'heic', 'image'],
  [4, 'ftypmif1', 'heic', 'image'],
  [4, 'ftyp', 'mp4', 'video'],
  [0, '\x1a\x45\xdf\xa3', 'webm', 'video'],
  [0, 'OggS', 'ogg', 'audio'],
  [0, 'ID3', 'mp3', 'audio'],
  // The first frame's header: one for each MPEG version, with and without a checksum.
  ...[...'\xfb\xfa\xf3\xf2\xe3\xe2'].map((second): Signature => [0, `\xff${second}`, 'mp3', 'audio']),
  ...[...'\xf1\xf0\xf9\xf8'].map((second): Signature => [0, `\xff${second}`, 'aac', 'audio']),
  [0, 'fLaC', 'flac', 'audio'],
  [8, 'AIFF', 'aiff', 'audio'],
  [8, 'AIFC', 'aiff', 'audio'],
  [0, '#!AMR', 'amr', 'audio'],
  [8, 'AVI LIST', 'avi', 'video'],
  [0, '\0\0\x01\xba', 'mpg', 'video'],
  [0, '\0\0\x01\xb3', 'mpg', 'video'],
  [0, 'FLV\x01', 'flv', 'video'],
  [0, '0&\xb2u\x8ef\xcf\x11', 'asf', 'video'],
  [0, '%PDF-', 'pdf', 'document'],
  [0, '\xd0\xcf\x11\xe0', 'doc', 'document'],
];

const ZIPPED: readonly [marker: string, extension: string][] = [
  ['xl/', 'xlsx'],
  ['word/', 'docx'],
  ['ppt/', 'pptx'],
  ['opendocument.text', 'odt'],
];

/** Skips the XML declaration and comments one by one: a single pattern for them would backtrack exponentially. */
function isSvg(start: string): boolean {
  let rest = start.trimStart();
  while (rest.startsWith('<?') || rest.startsWith('<!--')) {
    const mark = rest.startsWith('<?') ? '?>' : '-->';
    const end = rest.indexOf(mark, 2);
    if (end < 0) return false;
    rest = rest.slice(end + mark.length).trimStart();
  }
  return /^<svg[\s>]/i.test(rest);
}

export function fileKindOf(data: Buffer): FileKind | undefined {
  const start = data.subarray(0, 64).toString('latin1');
  const known = SIGNATURES.find(([offset, bytes]) => start.startsWith(bytes, offset));
  if (known) return { extension: known[2], kind: known[3] };
  // Two letters alone would match many texts: the four reserved bytes after the size are zero.
  if (start.startsWith('BM') && start.startsWith('\0\0\0\0', 6)) return { extension: 'bmp', kind: 'image' };
  if (start.startsWith('PK\x03\x04')) {
    const names = data.toString('latin1');
    return { extension: ZIPPED.find(([marker]) => names.includes(marker))?.[1] ?? 'zip', kind: 'document' };
  }
  return isSvg(data.subarray(0, 1024).toString('utf8')) ? { extension: 'svg', kind: 'image' } : undefined;
}

const SAMPLE_BYTES = 256 * 1024;

/** Reads both ends only: signatures stand at the start, and an archive lists its entries at the end. */
export async function endsOf({ path, size }: IncomingFile): Promise<Buffer> {
  const length = Math.min(size, SAMPLE_BYTES);
  const ends = Buffer.alloc(size > length ? 2 * length : length);
  const file = await open(path);
  try {
    await file.read(ends, 0, length, 0);
    if (size > length) await file.read(ends, length, length, size - length);
  } finally {
    await file.close();
  }
  return ends;
}

export const uploadKindOf = async (file: IncomingFile): Promise<FileKind | undefined> => fileKindOf(await endsOf(file));
