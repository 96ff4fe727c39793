export const DECLARATION_START = 'const dynamicParams = [';
export const DECLARATION_END = '];';

/** The parameter names in a script's first declaration. Empty pieces stay, as empty names. */
export function declaredNames(script: string | null | undefined): string[] {
  const after = script?.split(DECLARATION_START)[1];
  if (after === undefined) return [];
  return after
    .split(DECLARATION_END)[0]!
    .replaceAll("'", '')
    .split(',')
    .map((name) => name.trim());
}
