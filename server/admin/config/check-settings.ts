import { isDeepStrictEqual } from 'node:util';
import type { LinesSpec } from '../../../domain/records/fields.ts';
import { lineKey } from '../../../domain/records/line-rules.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { Ruled } from '../../../domain/records/rules.ts';
import { inside, notValid, taken } from '../../engine/http/refusal.ts';
import { checkRecord } from '../../engine/records/check-record.ts';
import { checkValues, isObject } from '../../engine/records/clean-body.ts';
import type { Work } from '../../engine/work.ts';

async function checkLines(spec: LinesSpec, path: string, lines: unknown, stored: unknown, work: Work): Promise<void> {
  if (!Array.isArray(lines) || lines.length > (spec.max ?? 1000)) throw notValid(path);
  const keys = lines.map((line) => (isObject(line) ? lineKey(spec, line) : undefined));
  for (const [place, line] of lines.entries()) {
    const at = `${path}.${place}`;
    if (!isObject(line)) throw notValid(at);
    if (Array.isArray(stored) && stored.some((one) => isDeepStrictEqual(one, line))) continue;
    if (keys[place] && keys.indexOf(keys[place]) !== keys.lastIndexOf(keys[place]))
      throw taken(`${at}.${spec.unique!.at(-1)}`);
    await inside(at, checkValues(spec, line, true));
    await inside(at, checkRecord(spec, line, work));
  }
}

/** Settings are sent whole, so what is as it was stored may stay, whatever has been declared since. */
export async function checkSettings(core: Ruled, settings: unknown, before: unknown, work: Work): Promise<void> {
  if (!isObject(settings)) throw notValid('configoption_json');
  const changed = Object.entries(core.fields ?? {}).filter(
    ([path]) => !isDeepStrictEqual(valueAt(settings, path), valueAt(before, path)),
  );
  await checkValues({ fields: Object.fromEntries(changed.filter(([, spec]) => spec?.kind !== 'lines')) }, settings);
  for (const [path, spec] of changed)
    if (spec?.kind === 'lines')
      await checkLines(spec, path, valueAt(settings, path) ?? [], valueAt(before, path), work);
  await checkRecord(core, settings, work, isObject(before) ? before : undefined);
}
