import type { FieldMessage } from './field-control.ts';

/** Kinds of files by their ending, their media type or the second half of it, as the app's extension sets name them. */
export type FileTypes = string | readonly string[] | undefined;

const kinds = (types: FileTypes): string[] =>
  (typeof types === 'string' ? types.split(',') : [...(types ?? [])])
    .map((type) => type.trim().toLowerCase())
    .filter(Boolean);

const matches = (kind: string, name: string, mime: string): boolean => {
  if (kind.endsWith('/*')) return mime.startsWith(kind.slice(0, -1));
  const bare = kind.replace(/^\./, '');
  return name.endsWith(`.${bare}`) || mime === bare || mime.endsWith(`/${bare}`);
};

export function isAccepted(file: { readonly name: string; readonly type: string }, types: FileTypes): boolean {
  const wanted = kinds(types);
  return !wanted.length || wanted.some((kind) => matches(kind, file.name.toLowerCase(), file.type.toLowerCase()));
}

/** The kinds as a file field's `accept` takes them. */
export const acceptText = (types: FileTypes): string =>
  kinds(types)
    .map((kind) => (/[/.]/.test(kind) ? (kind.startsWith('vnd.') ? `application/${kind}` : kind) : `.${kind}`))
    .join(',');

export function sizeText(bytes: number): string {
  const units = ['B', 'kB', 'MB', 'GB'];
  const step = Math.min(units.length - 1, Math.floor(Math.log(Math.max(bytes, 1)) / Math.log(1000)));
  const size = bytes / 1000 ** step;
  return `${size < 10 && step ? size.toFixed(1) : Math.round(size)} ${units[step]}`;
}

/** Why a chosen file is not taken; `most` is in bytes. */
export function refusalOf(file: File, types: FileTypes, most?: number): FieldMessage | undefined {
  if (!isAccepted(file, types))
    return {
      text: 'COMMON_VALIDATION_MESSAGES.VALID_FILE_KIND',
      values: { kinds: acceptText(types).replaceAll(',', ', ') },
    };
  return most && file.size > most
    ? { text: 'COMMON_VALIDATION_MESSAGES.VALID_FILE_SIZE', values: { size: sizeText(most) } }
    : undefined;
}
