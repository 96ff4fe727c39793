import { isDeepStrictEqual } from 'node:util';

type Fields = Readonly<Record<string, unknown>>;

/** The fields by which the items of a list are matched between versions; the first that an item has counts. */
const ITEM_KEYS = ['field', 'setting', 'menu_management_id', 'submenu_id', 'page_name', '_id', 'name'];

const isFields = (value: unknown): value is Fields => !!value && typeof value === 'object' && !Array.isArray(value);
const keyOf = (item: unknown) =>
  isFields(item) ? ITEM_KEYS.map((name) => item[name]).find((key) => key !== undefined) : undefined;
const isKeyedList = (value: unknown): value is unknown[] =>
  Array.isArray(value) && value.every((item) => keyOf(item) !== undefined);

function mergeLists(stored: readonly unknown[], before: readonly unknown[], now: readonly unknown[]): unknown[] {
  const [was, is] = [before, now].map((list) => new Map(list.map((item) => [keyOf(item), item])));
  const merged: unknown[] = stored
    .map((item) => mergeDeclared(item, was!.get(keyOf(item)), is!.get(keyOf(item))))
    .filter((item) => item !== undefined);
  // A new item goes behind the one that precedes it in the declaration.
  let next = 0;
  for (const item of now) {
    const at = merged.findIndex((one) => keyOf(one) === keyOf(item));
    if (at >= 0) next = at + 1;
    else if (!was!.has(keyOf(item))) merged.splice(next++, 0, item);
  }
  return merged;
}

/**
 * Three-way merge of a stored value with what the code declared before and declares now. What people changed, added or
 * removed stays; everything else follows the code. With `before` undefined it only adds.
 */
export function mergeDeclared(stored: unknown, before: unknown, now: unknown): unknown {
  if (isDeepStrictEqual(stored, before)) return now;
  if (isDeepStrictEqual(before, now)) return stored;
  if (isKeyedList(stored) && isKeyedList(now)) return mergeLists(stored, isKeyedList(before) ? before : [], now);
  if (!isFields(stored) || !isFields(now)) return stored;
  const was = isFields(before) ? before : {};
  return Object.fromEntries(
    Object.keys({ ...stored, ...now })
      .map((name) => [name, mergeDeclared(stored[name], was[name], now[name])])
      .filter(([, value]) => value !== undefined),
  );
}
