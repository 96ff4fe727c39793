/** Each extension set has one member, named by the comma-separated list of the file types it accepts. */
const extensions = <const T extends string>(types: T) =>
  ({ [types]: 0, 0: types }) as unknown as { readonly [K in T]: 0 };

export const documentExtensionsEnum = extensions(
  'pdf, vnd.openxmlformats-officedocument.spreadsheetml.sheet, vnd.openxmlformats-officedocument.wordprocessingml.document, vnd.oasis.opendocument.text, xlsx, odt, doc, docx',
);
export const imageExtensionsEnum = extensions('png, jpg, jpeg, gif, webp');
export const videoExtensionsEnum = extensions('mp4, webm, ogg, quicktime, mov');
export const audioExtensionsEnum = extensions('mp3, mpeg, wav, ogg, aac, m4a');
