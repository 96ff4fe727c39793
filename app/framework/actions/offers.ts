import type { RightsField } from '../../../domain/constants/rights.ts';
import { isPossible, ruleOf } from '../../../domain/records/action-rules.ts';
import { judge, type OfferedAction } from '../../../domain/row-actions/offered-actions.ts';
import { onRecord, plain, type RowAction, rowActions } from '../../../domain/row-actions/row-actions.ts';
import type { RowContext } from '../../../domain/row-actions/row-context.ts';
import type { Kind, PageContext, Right } from '../kinds/kind.ts';
import { type Acted, directionOf, isDirection, isSwitch, presetOf } from './presets.ts';
import type { ActionSteps, Follows, Place, RecordAction } from './record-action.ts';

/** An action as it stands for one record in one place. */
export interface Offer extends OfferedAction {
  readonly name: string;
  readonly steps: ActionSteps<Acted>;
}

export const valueFor = <Value>(given: Follows<Acted, Value>, record: Acted, context: PageContext<Acted>): Value =>
  typeof given === 'function' ? (given as (...args: unknown[]) => Value)(record, context) : given;

const hasEffect = ({ action, send, go, download, run }: ActionSteps<Acted>) =>
  !!(action ?? send ?? go ?? download ?? run);

/** The later steps hold; an effect of their own replaces the earlier one, and a named action its condition too. */
const merged = <Steps extends ActionSteps<Acted>>(earlier: Steps | undefined, later: Steps): Steps => ({
  ...earlier,
  ...(hasEffect(later) && { send: undefined, go: undefined, download: undefined, run: undefined }),
  ...(later.action && { when: undefined }),
  ...later,
});

const declared = (kind: Kind<Acted>, name: string): RecordAction<Acted> =>
  merged(presetOf(kind, name), kind.actions?.[name] ?? {});

function stepsIn(place: Place | 'tap', action: RecordAction<Acted>): ActionSteps<Acted> | undefined {
  if (place === 'tap') return action.only === 'tap' ? action : undefined;
  const here = action[place] ?? (action.only === place || place !== 'view');
  if (!here || (action.only && action.only !== place)) return undefined;
  return here === true ? action : merged<ActionSteps<Acted>>(action, here);
}

/** The right that an action needs, which also guards the page that it leads to. A transition says itself who takes it. */
export function rightOf(
  kind: Kind<Acted>,
  name: string,
  steps = declared(kind, name) as ActionSteps<Acted>,
): Right<Acted> {
  const asked = steps.action ?? name;
  const isTransition = kind.core.workflow?.transitions.has(asked);
  return steps.right ?? (isTransition || (ruleOf(kind.core, asked)?.right ?? (name as RightsField)));
}

/** Any of these opens the page that an action leads to: a place may offer it by a right of its own. */
export function rightsOf(kind: Kind<Acted>, name: string): Right<Acted>[] {
  const action = declared(kind, name);
  const own = (['sheet', 'view'] as const).flatMap((place) => stepsIn(place, action) ?? []);
  return [action, ...own].map((steps) => rightOf(kind, name, steps));
}

/**
 * The catalogue's entries of this name bring their looks, and their rules for listed rows. Its ACTIVATE and INACTIVATE
 * are named after the record's state instead of the change, so these two are made here.
 */
function entriesOf(name: string): readonly RowAction[] {
  const label = `COMMON_BUTTONS.BUTTON_${name}`;
  if (isDirection(name)) return [onRecord(name, label, '')];
  const known = rowActions.filter(({ key }) => key === name);
  return known.length ? known : [plain(name, label, '')];
}

/** Whether a record's form can be of use. What a single place asks besides is its own business. */
export function mayEdit(record: Acted, context: PageContext<Acted>): boolean {
  const { only, when } = declared(context.kind, 'EDIT');
  return (
    isPossible(context.kind.core, 'EDIT', record, context, context.parent) &&
    (!!only || (when?.(record, context) ?? true))
  );
}

/**
 * What a kind offers in a place, in the declared order. Rights are asked once; the result answers for each record.
 * Both must run where `inject()` works.
 */
export function offersIn(
  place: Place | 'tap',
  context: PageContext<Acted>,
): (record: Acted, rows: RowContext) => Offer[] {
  const { kind } = context;
  const granted = Object.keys(kind.actions ?? {}).flatMap((name) => {
    const steps = stepsIn(place, declared(kind, name));
    return steps && context.can(rightOf(kind, name, steps)) ? [{ name, steps, entries: entriesOf(name) }] : [];
  });
  return (record, rows) =>
    granted.flatMap(({ name, steps, entries }): Offer[] => {
      // The catalogue's rules read what only lists carry.
      const found =
        place === 'view' || place === 'tap'
          ? { entry: entries[0]!, title: entries[0]!.title, label: entries[0]!.label, isInert: false }
          : entries.flatMap((entry) => judge(entry, record, { ...rows, parent: context.parent }))[0];
      if (!found || steps.appliesTo?.(record, context) === false) return [];
      const rules = isSwitch(name) ? [directionOf(record)] : [name, steps.action ?? name];
      const isOpen =
        rules.every((rule) => isPossible(kind.core, rule, record, context, context.parent)) &&
        (steps.when?.(record, context) ?? true);
      const isInert = found.isInert || !isOpen;
      // A table's switch still shows the state that can't be changed; its menu shows what the catalogue greys out.
      if (isInert && !(place === 'table' && (isOpen || isSwitch(name)))) return [];
      const label = steps.label ? valueFor(steps.label, record, context) : found.label;
      const icon = steps.icon ? valueFor(steps.icon, record, context) : found.entry.icon;
      const title = label === found.label ? found.title : [label];
      return [{ name, steps, label, title, isInert, entry: { ...found.entry, action: name, icon } }];
    });
}

const rank = ({ name }: Offer) => {
  const place = rowActions.findIndex(({ key }) => key === name);
  return place < 0 ? rowActions.length : place;
};

/** Tables keep the catalogue's order, so that an icon stands in the same place in every list. */
export const inTableOrder = (offers: readonly Offer[]): Offer[] => offers.toSorted((a, b) => rank(a) - rank(b));
