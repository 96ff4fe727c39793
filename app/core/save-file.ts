/** Hands a file to the person: browsers download it under its name. */
export function saveFile(data: BlobPart, name: string, type = ''): void {
  const url = URL.createObjectURL(data instanceof Blob && !type ? data : new Blob([data], { type }));
  const link = document.createElement('a');
  link.href = url;
  link.download = name;
  link.click();
  setTimeout(() => URL.revokeObjectURL(url), 10_000);
}
