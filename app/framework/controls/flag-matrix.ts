import { valueAt } from '../../../domain/records/paths.ts';
import type { Following } from '../forms/form-context.ts';
import type { Values } from '../forms/form-field.ts';

/** One check box. Labels are translation keys or texts. */
export interface Flag {
  readonly label: string;
  /** Where its boolean is inside the field's value, such as "3.children.0.is_enabled". */
  readonly path: string;
  readonly locked?: boolean;
  /** In a nested group, it is ticked whenever the box above it becomes ticked. */
  readonly basic?: boolean;
}

/** A line of check boxes. With a `path` it has one of its own too. */
export interface FlagRow extends Partial<Flag> {
  readonly flags?: readonly Flag[];
}

/** With a label it is a section that opens, and with a `path` its header has a check box. */
export interface FlagGroup extends Partial<Flag> {
  /** The section's element id. */
  readonly id?: string;
  /** Stands beside the label, and is searched too. */
  readonly hint?: string;
  /** Ticking a box ticks those above it, and clearing one clears those below it. */
  readonly nested?: boolean;
  /** The flags that the header counts; all of its rows when not given. */
  readonly counted?: readonly Flag[];
  readonly rows: readonly FlagRow[];
}

/** A field whose value holds many flags. Add `locked`, `when` or `changed` beside it as for any field. */
export const flagMatrix = <T = Values>(label: string, groups: Following<readonly FlagGroup[], NoInfer<T>>) =>
  ({ label, control: 'flags', inputs: { groups } }) as const;

export const hasFlag = (entry: Partial<Flag>): entry is Flag => entry.path !== undefined;

export const flagsIn = (rows: readonly FlagRow[]): Flag[] =>
  rows.flatMap((row) => [...(hasFlag(row) ? [row] : []), ...(row.flags ?? [])]);

/** The flags that change with this one, itself included. */
export function linkedFlags(group: FlagGroup, flag: Flag, on: boolean, isOn: (flag: Flag) => boolean): Flag[] {
  if (!group.nested) return [flag];
  const row = group.rows.find((one) => one === flag || one.flags?.includes(flag));
  const isOff = (box: Partial<Flag>) => hasFlag(box) && !isOn(box);
  const opened = (one: FlagRow) => flagsIn([one]).filter((box) => box === one || box.basic);
  const ticked = () => [
    ...(hasFlag(group) ? [group] : []),
    ...group.rows.filter((one) => !row || (one === row ? isOff(row) : one.basic && isOff(group))).flatMap(opened),
  ];
  const below = () => (row ? (row === flag ? (row.flags ?? []) : []) : flagsIn(group.rows));
  return [flag, ...(on ? ticked() : below()).filter(({ locked }) => !locked)];
}

function withFlag(value: unknown, [step, ...rest]: readonly string[], on: boolean): unknown {
  if (step === undefined) return on;
  if (Array.isArray(value)) return Object.assign([...value], { [step]: withFlag(value[Number(step)], rest, on) });
  return { ...(value as Values | undefined), [step]: withFlag((value as Values | undefined)?.[step], rest, on) };
}

/** A copy in which lists stay lists, and all that is not on the way to these flags is shared. */
export const withFlags = (value: unknown, flags: readonly Flag[], on: boolean): unknown =>
  flags.reduce((next, { path }) => withFlag(next, path.split('.'), on), value);

/** The value with a boolean for every flag, also for those that it lacked. */
export function withEveryFlag(value: unknown, groups: readonly FlagGroup[]): unknown {
  const flags = groups.flatMap((group) => [...(hasFlag(group) ? [group] : []), ...flagsIn(group.rows)]);
  return flags.reduce((next, flag) => {
    const on = valueAt(value, flag.path);
    return typeof on === 'boolean' ? next : withFlags(next, [flag], !!on);
  }, value);
}

/** The rows in which each word is found: in the name of their group, their own, or that of one of their flags. */
export function rowsWith(group: FlagGroup, text: string, nameOf: (label?: string) => string): readonly FlagRow[] {
  const words = text.split(/\s+/).filter(Boolean);
  if (!words.length) return group.rows;
  return group.rows.filter((row) => {
    const labels = [group.hint, ...[group, row, ...(row.flags ?? [])].map(({ label }) => label)];
    const names = labels.map((label) => nameOf(label)).join(' ');
    return words.every((word) => names.includes(word));
  });
}
