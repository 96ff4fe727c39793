/*
 * Builds the list of people who answered a given survey or poll, placed under that record's page.
 * The caller adds columns and cells for what the answers hold, and they land between the person
 * and the date. Calling, locating and chatting go through PersonActions, as does the address of
 * the profile. There is nothing to create here and the form has no fields.
 */
import { inject } from '@angular/core';
import type { Participation } from '../../../domain/engagement/consultations/consultation.ts';
import { fullName, pictureOf } from '../../../domain/records/person.ts';
import type { AnyCore, RecordCore } from '../../../domain/records/record-core.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import { actions, figure, text } from '../../framework/columns/column.ts';
import { kind, type Kind } from '../../framework/kinds/kind.ts';
import { under } from '../../framework/kinds/mount.ts';
import type { ColumnDefinition } from '../../framework/columns/column-definition.ts';
import { PersonActions } from '../../social/index.ts';

/**
 * The name serves twice, as what PersonActions is asked to offer and as the method that is then
 * run, so it must be valid for both.
 */
const tool = <T extends Participation>(
  name: 'call' | 'locate' | 'chat',
  label: string,
  icon: string,
): RecordAction<T> => ({
  label,
  icon,
  // This check is what allows run to take the person as present.
  when: ({ person }) => !!person && inject(PersonActions).offers(name, person),
  run: ({ person }) => inject(PersonActions)[name](person!),
});

/**
 * Goes by created_by, not by person, so the profile stays reachable when the tools above are
 * hidden for lack of a person. It needs created_by to be set.
 */
const profile = ({ created_by }: Participation) => inject(PersonActions).addressOf(created_by!._id);

/** Those who have answered a survey or a poll, with what can be done with each. */
export const participants = <T extends Participation>(
  core: RecordCore<T>,
  of: AnyCore,
  title: string,
  more: readonly Readonly<ColumnDefinition>[] = [],
  cells: Readonly<Record<string, (one: T) => string>> = {},
): Kind<T> =>
  kind(core, {
    title,
    base: `/${of.path}/${of.path}/:parentId/participants`,
    parent: under(of, { key: 'consultation_id' }),
    fields: {},
    actions: {
      CALL: tool('call', 'COMMON_FIELDS.CALL', 'phone'),
      DETAILS: { label: 'COMMON_FIELDS.DETAILS', icon: 'user', right: true, go: profile },
      LOCATE: tool('locate', 'NOTIFICATIONS.LOCATE', 'location-dot'),
      MESSAGE: tool('chat', 'COMMON_PAGE_TITLES.MESSAGE', 'message'),
      OPEN: { only: 'tap', label: 'COMMON_FIELDS.DETAILS', right: true, go: profile },
    },
    list: {
      columns: [
        text('created_by.f_name', 'CONSULTATIONS.PERSON'),
        ...more,
        figure('createdAt', 'COMMON_FIELDS.DATE'),
        actions(),
      ],
      cells: {
        ...cells,
        'created_by.f_name': ({ person, created_by }) => fullName(person ?? created_by),
        // The person is preferred and the creator is the fallback. Both name cells follow the
        // caller's cells, so a caller can't replace them.
        imageName: ({ person, created_by }) => fullName(person ?? created_by),
      },
      lines: ['created_by.f_name', [...more.map(({ field }) => field), 'createdAt']] as never,
      // Unlike the name, the picture comes from the creator alone.
      picture: ({ created_by }) => pictureOf(created_by),
      empty: 'CONSULTATIONS.NOBODY_YET',
      create: false,
    },
  });
