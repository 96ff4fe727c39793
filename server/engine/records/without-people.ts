const PEOPLE = new Set(['created_by', 'updated_by', 'last_updated_by']);

/** Strips `created_by` and `updated_by`, at any depth, for outsiders. */
export function withoutPeople<T>(value: T): T {
  if (Array.isArray(value)) return value.map(withoutPeople) as T;
  if (value === null || typeof value !== 'object') return value;
  const rest: Record<string, unknown> = {};
  for (const [name, part] of Object.entries(value)) if (!PEOPLE.has(name)) rest[name] = withoutPeople(part);
  return rest as T;
}
