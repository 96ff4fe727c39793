/** The label under which a kind's layout has a field, or the part or line table that holds it. */
export function labelIn(layout: object | undefined, path: string): string | undefined {
  const entries = (layout ?? {}) as Readonly<Record<string, { label?: string; title?: string } | undefined>>;
  const steps = path.split('.');
  for (let length = steps.length; length; length--) {
    const entry = entries[steps.slice(0, length).join('.')];
    const label = entry?.label ?? entry?.title;
    if (label) return label;
  }
  return undefined;
}
