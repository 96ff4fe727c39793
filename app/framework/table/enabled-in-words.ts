/** Lines tell a record's state as a flag behind the translated label: "Enabled: true", or nothing when it is off. */
export function enabledInWords(line: string, label: string): string {
  const flag = `${label}:`;
  if (line.includes(`${flag} true`)) return line.replaceAll('true', 'Yes');
  return line.trimEnd().endsWith(flag) ? `${line.trimEnd()} No` : line;
}
