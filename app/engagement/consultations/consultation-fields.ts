/*
 * Holds the form parts that surveys and polls share: the audience and time fields, the variant
 * that moves the end, and small rules on status, rights and visibility. The groups picked in the
 * form decide which organizers are offered, and a change of group clears the organizer. Several
 * functions call inject, so they have to run inside an injection context. Status texts go through
 * one function, which the lists use as well.
 */
import { inject } from '@angular/core';
import { endAfter, wholeMinute } from '../../../domain/dates/time-window.ts';
import {
  type Consultation,
  DEFAULT_WINDOW_MINUTES,
  displayStatus,
  isInactive,
  organizerIdOf,
} from '../../../domain/engagement/consultations/consultation.ts';
import { END_BEFORE_START } from '../../../domain/records/period-rules.ts';
import { fullName } from '../../../domain/records/person.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { session } from '../../core/session/session.ts';
import { timeWindow } from '../../framework/field-groups/time-window.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { FormVariant, KindLayout } from '../../framework/forms/form-declaration.ts';
import { shown } from '../../framework/forms/form-field.ts';
import type { Right } from '../../framework/kinds/kind.ts';
import { AudienceService } from './audience-service.ts';

type Context = FormContext<Consultation>;

/**
 * Inactivity shows only while it makes a difference: an inactive record that is in progress or yet
 * to start reads INACTIVE, but any other status is kept even if the record is inactive.
 */
export const statusKey = (one: Consultation, now: Date): string => {
  const status = displayStatus(one, now);
  return `CONSULTATIONS.${isInactive(one) && ['IN_PROGRESS', 'YET_TO_START'].includes(status) ? 'INACTIVE' : status}`;
};

/** Who is asked, by whom and when. */
export function audienceFields<T extends Consultation>(core: AnyCore): KindLayout<T> {
  // Serves as the search of the picker and, with an empty search text, as its initial options.
  const groups = (search: string, { enterprise }: Context) =>
    inject(AudienceService).getGroupList(core, enterprise.enterprise_id, search);
  // Offers organizers for the groups now in the form. With no group the service answers with an
  // empty list, so a group has to be picked first.
  const organizers = async (search: string, { enterprise, values, mode, me }: Context) => {
    const groupIds = (values.group ?? []).map(({ group_id }) => group_id);
    // inject is called before the await takes effect, while the injection context still exists;
    // after the await it would throw.
    const all = await inject(AudienceService).getOrganizers(core, enterprise.enterprise_id, groupIds, search);
    // An end user who edits is offered nobody but themselves; when creating, the same person sees
    // the full list. The ID is turned into a number because it is compared strictly with me.
    const isOwnOnly = mode === 'edit' && session.role === 'ENTERPRISE_END_USER';
    return isOwnOnly ? all.filter(({ ID }) => Number(ID) === me) : all;
  };
  const fields: KindLayout<Consultation> = {
    group: {
      label: 'COMMON_FIELDS.TARGET_GROUPS',
      options: (context) => groups('', context),
      find: groups,
      clears: ['organizer'],
      view: { text: ({ values }) => values.group?.map(({ group_name }) => group_name).join('; ') },
    },
    organizer: {
      label: 'COMMON_FIELDS.ORGANIZER',
      required: true,
      options: (context) => organizers('', context),
      find: organizers,
      dependsOn: ['group'],
      pick: 'me',
      view: { text: ({ values }) => fullName(values.organizer ?? undefined) },
    },
    ...timeWindow<Consultation>({
      start: 'start_datetime',
      end: 'end_datetime',
      zone: true,
      length: DEFAULT_WINDOW_MINUTES,
      fault: END_BEFORE_START,
    }),
    $statusDisplay: {
      ...shown<Consultation>('COMMON_FIELDS.STATUS', ({ values }) => statusKey(values as Consultation, new Date())),
      in: ['create', 'view'],
    },
    has_answered: { label: 'CONSULTATIONS.YOU_ANSWERED', in: ['view'], when: ({ values }) => !!values.has_answered },
    is_randomize: { label: 'SURVEYS.RANDOMIZE' },
    is_enabled: { label: 'COMMON_FIELDS.ENABLED' },
  };
  // The fields are written against Consultation, which every T extends, and the cast hands them
  // out as the layout of T.
  return fields as KindLayout<T>;
}

/** The picker knows the organizer by the id alone. */
export const withOrganizerId = ({ record }: { readonly record?: Consultation }) => ({
  organizer: { ...record!.organizer, user_profile_id: organizerIdOf(record!) },
});

/** Changes of the layout that show these fields as texts in a form. */
export const toRead = (...names: string[]) =>
  Object.fromEntries(names.map((name) => [name, { control: 'shown', derive: undefined, options: undefined }]));

/** What is closed can't be extended, so a past end is for good. */
export const endsAtOnce = ({ values }: { readonly values: { readonly end_datetime?: string | null } }) =>
  values.end_datetime && new Date(values.end_datetime) <= new Date() ? 'CONSULTATIONS.ENDS_AT_ONCE' : undefined;

/** Moves the end. Choosing a zone proposes an end so many minutes from now, and from then on now counts as the start. */
export function extending<T extends Consultation>(minutes: number, only: string[], fields: object): FormVariant<T> {
  const variant: FormVariant<Consultation> = {
    saves: 'edit',
    label: 'COMMON_BUTTONS.BUTTON_EXTEND',
    right: 'EXTEND',
    action: 'extend',
    confirm: endsAtOnce,
    only: [...only, '$statusDisplay'] as never,
    buttons: [{ label: 'COMMON_BUTTONS.BUTTON_EXTEND' }],
    cancelLabel: 'COMMON_BUTTONS.BUTTON_CLOSE',
    fields: {
      ...toRead('group', 'organizer', 'start_datetime', 'is_randomize', 'is_enabled'),
      ...fields,
      $zone: {
        // The start of the new window is kept in $from, apart from the stored start_datetime,
        // which is shown as text here. With minutes at 30, choosing a zone at 10:00 sets $from to
        // 10:00 and proposes 10:30 as the end. Clearing the zone proposes nothing.
        changed: ({ values }) => {
          const $from = wholeMinute(new Date());
          return values['$zone'] ? { $from, end_datetime: endAfter($from, minutes) } : undefined;
        },
      },
      end_datetime: {
        // Measures the end against $from once a zone was chosen, and until then against the stored
        // start. An end equal to that start passes, and so does an empty end, which this check
        // leaves alone.
        check: ({ values }) => {
          const from = (values['$from'] ?? values.start_datetime) as string;
          return values.end_datetime && new Date(values.end_datetime) < new Date(from) ? END_BEFORE_START : undefined;
        },
      },
    },
  };
  return variant as unknown as FormVariant<T>;
}

/** Guests have the right too, so that lists offer it to them; its page needs an account. */
export const withAccount =
  <T>(right: 'RESPOND' | 'VOTE'): Right<T> =>
  ({ can }) =>
    can(right) && !inject(RightsService).validateAccess();

/** The text key of why somebody who can't answer can't. */
export function hindranceOf(one: Consultation, answered: string): string {
  // An existing answer comes first, so somebody who has answered reads that even after the record
  // has closed. Next comes whether it is open: a record in progress but inactive counts as not
  // open. Only for an open one is the reason that the person is not addressed.
  if (one.has_answered) return answered;
  const isOpen = displayStatus(one, new Date()) === 'IN_PROGRESS' && !isInactive(one);
  return isOpen ? 'CONSULTATIONS.NOT_ADDRESSED' : 'VALIDATION_MESSAGES.1211';
}

/** For a field that pages which only show it leave out while it is empty. */
export const unlessEmpty =
  <T>(name: keyof T) =>
  ({ mode, variant, values }: FormContext<T>): boolean =>
    (mode !== 'view' && !variant) || !!values[name];
