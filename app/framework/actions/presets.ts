/*
 * Supplies the steps that an action gets from its name alone, before the kind's own declaration is
 * merged over them. Most names are looked up in a table, while ACTIVATE and INACTIVATE are built
 * for each kind. Label, icon, body and toast of a switch all rest on one reading of whether the
 * record is on, so they agree.
 */
import { inject } from '@angular/core';
import { Router } from '@angular/router';
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef, LookupRef, StoredRecord } from '../../../domain/records/references.ts';
import { Collections } from '../../core/rest/collections.ts';
import type { RecordAction } from './record-action.ts';

/** What the presets read of a record, or of a list's row. */
export interface Acted extends StoredRecord {
  readonly status?: LookupRef;
  readonly is_enabled?: boolean | string;
  /** The table's switch, which is ahead of the record until the list has been read again. */
  readonly isEnabled?: boolean;
  readonly enterprise?: EnterpriseRef;
  /** An enterprise's own settings of a shared record. */
  readonly enterpriseObj?: { readonly enterprise?: EnterpriseRef };
}

export type Direction = 'ACTIVATE' | 'INACTIVATE';

/**
 * The switch's state wins unless it is null or undefined: `isEnabled: false` with `is_enabled:
 * 'Yes'` is off. Any string other than 'Yes' is off too.
 */
export const isOn = ({ isEnabled, is_enabled }: Acted): boolean =>
  isEnabled ?? (is_enabled === true || is_enabled === 'Yes');
/**
 * Names the change that is possible, not the present state: a record that is on gives INACTIVATE.
 */
export const directionOf = (record: Acted): Direction => (isOn(record) ? 'INACTIVATE' : 'ACTIVATE');

const iconOf = (direction: Direction) => (direction === 'ACTIVATE' ? 'circle-check' : 'ban');

const toggle: RecordAction<Acted> = {
  label: (record) => `COMMON_BUTTONS.BUTTON_${directionOf(record)}`,
  icon: (record) => iconOf(directionOf(record)),
  send: (record) => ({ is_enabled: !isOn(record), enterprise: record.enterpriseObj?.enterprise ?? record.enterprise }),
  // Still names the change just made, because the steps run on a copy of the record from before
  // it.
  toast: (record) => `COMMON_TOAST_MESSAGES.TOAST_SUCCESS_${directionOf(record)}`,
  logAs: 'patch',
};
/**
 * Rights are asked before any record is known, so the role needs those of both directions.
 */
const statusSwitch: RecordAction<Acted> = { ...toggle, right: ({ can }) => can('ACTIVATE') && can('INACTIVATE') };

const toStatusPage = (direction: Direction, { statusField = 'status' }: AnyCore): RecordAction<Acted> => ({
  label: `COMMON_BUTTONS.BUTTON_${direction}`,
  icon: iconOf(direction),
  // A missing status counts as ACTIVE, so such a record can only be inactivated. A status other
  // than these two allows neither direction.
  when: (record) =>
    (valueAt(record, `${statusField}.lookup_name`) ?? 'ACTIVE') === (direction === 'ACTIVATE' ? 'INACTIVE' : 'ACTIVE'),
  go: (record, { pathTo }) => pathTo('status', record),
  view: true,
});

const PRESETS: Readonly<Record<string, RecordAction<Acted>>> = {
  VIEW: {
    go: (record, { pathTo, menuQuery }) =>
      inject(Router).createUrlTree([pathTo('view', record)], { queryParams: menuQuery }),
  },
  EDIT: { go: (record, { pathTo }) => pathTo('edit', record), view: true },
  DELETE: {
    confirm: 'COMMON_CONFIRM_MESSAGES.CONFIRM_RECORD_DELETE',
    // The promise stands for the whole request, so no PATCH follows, and `seen` has to be passed
    // on here.
    send: (record, { kind }, _answers, seen) => inject(Collections).of(kind.core).remove(record._id, seen),
    toast: 'COMMON_TOAST_MESSAGES.TOAST_SUCCESS_DELETE',
    // The page of a deleted record has nothing left to show, whereas a list can be read again.
    after: (_record, { route }) => (route.snapshot.data['mode'] === 'view' ? 'back' : 'reload'),
    logAs: 'deleteRecord',
  },
  BACK: { only: 'view', right: true, label: 'COMMON_BUTTONS.BUTTON_CANCEL', after: 'back' },
  CHECKBOX: statusSwitch,
  CHECKBOX2: statusSwitch,
};

export const isDirection = (name: string): name is Direction => name === 'ACTIVATE' || name === 'INACTIVATE';
export const isSwitch = (name: string): boolean => name === 'CHECKBOX' || name === 'CHECKBOX2';

/** ACTIVATE and INACTIVATE lead to the status page where the kind has one, and set `is_enabled` elsewhere. */
export function presetOf(
  kind: { readonly core: AnyCore; readonly status?: object },
  name: string,
): RecordAction<Acted> | undefined {
  if (!isDirection(name)) return PRESETS[name];
  // The condition leaves just one of the two directions on offer for a record.
  return kind.status ? toStatusPage(name, kind.core) : { ...toggle, when: (record) => directionOf(record) === name };
}
