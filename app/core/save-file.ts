import { Platform } from './platform/platform.ts';

/** Hands a file to the person: browsers download it under its name. */
export function saveFile(data: BlobPart, name: string, type = ''): void {
  const url = URL.createObjectURL(data instanceof Blob && !type ? data : new Blob([data], { type }));
  const link = document.createElement('a');
  link.href = url;
  link.download = name;
  // The installed app keeps downloads by itself, and hears of those in the page.
  if (!new Platform().isBrowserApp()) document.body.append(link);
  link.click();
  link.remove();
  setTimeout(() => URL.revokeObjectURL(url), 10_000);
}
