/*
 * Supplies the tabs, cells and line layout that the survey and poll lists share, and derives
 * smaller lists from a full kind. The cells turn a record into texts through the translation and
 * date services. The derived lists are mounted on the same base and paths as the full one, so
 * their links lead to the same pages.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import type { Consultation } from '../../../domain/engagement/consultations/consultation.ts';
import { fullName } from '../../../domain/records/person.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import type { Kind } from '../../framework/kinds/kind.ts';
import { mount } from '../../framework/kinds/mount.ts';
import type { ListDeclaration } from '../../framework/lists/list-declaration.ts';
import { statusKey } from './consultation-fields.ts';
import { stateCell } from '../../framework/table/record-state.ts';

/**
 * The service is looked up at each call, so this and the next helper work only inside an injection
 * context.
 */
const say = (key: string, values?: object) => inject(TranslateService).instant(key, values) as string;
const moment = (instant: string) => inject(DatesService).dbTimezoneFormatWithHours(instant);

/** The tabs and cells of both lists. `startColumn` and `endColumn` are the catalogue's names for the window. */
export const consultationList = <T extends Consultation>(startColumn: string, endColumn: string) =>
  ({
    tabs: [
      { label: 'CONSULTATIONS.TAB_ACTIVE', name: 'ACTIVE' },
      { label: 'CONSULTATIONS.TAB_FUTURE', name: 'FUTURE', when: ({ can }) => can('CREATE') },
      { label: 'CONSULTATIONS.TAB_CLOSED', name: 'CLOSED' },
    ],
    cells: {
      'organizer.f_name': ({ organizer }) => fullName(organizer),
      'group.group_name': ({ group }) => group.map(({ group_name }) => group_name).join('; '),
      // The column name is the caller's, since surveys and polls may call their window
      // differently.
      [startColumn]: ({ start_datetime }) => moment(start_datetime),
      // Should a caller pass 'end_datetime' as the name, the cell of that name further down would
      // replace this one, as the later key wins.
      [endColumn]: ({ end_datetime }) => moment(end_datetime),
      statusDisplay: (one, { now }) => {
        // The last part of the key doubles as the state: 'CONSULTATIONS.INACTIVE' is translated
        // for the text and passes 'INACTIVE' to the cell.
        const key = statusKey(one, now);
        return stateCell(say(key), key.split('.').at(-1));
      },
      has_answered: ({ has_answered }) => (has_answered ? say('CONSULTATIONS.ANSWERED') : ''),
      // One cell tells the moment that matters next: before the start it names the start, and from
      // the very instant of the start on it names the end, also when that has passed.
      end_datetime: ({ start_datetime, end_datetime }, { now }) =>
        now < new Date(start_datetime)
          ? say('CONSULTATIONS.FROM', { start: moment(start_datetime) })
          : say('CONSULTATIONS.UNTIL', { end: moment(end_datetime) }),
    },
  }) satisfies Partial<ListDeclaration<T>>;

/**
 * Each name needs a cell above. Here 'end_datetime' stands for the from-or-until text, so the
 * start has no entry of its own.
 */
export const CONSULTATION_LINES = [
  ['statusDisplay', 'end_datetime'],
  ['has_answered', 'organizer.f_name', 'group.group_name'],
] as const;

/** The list in one piece, for a profile. */
export const withoutTabs = <T>(all: Kind<T>, list: Partial<ListDeclaration<T>> = {}): Kind<T> =>
  mount(all, { base: all.base, paths: all.paths, list: { tabs: [], tiles: false, create: false, ...list } });

/** Those that the signed-in person organizes. */
export const ownList = <T>(all: Kind<T>, title: string): Kind<T> =>
  withoutTabs(all, { title: () => title, query: ({ me }) => [['organized_by', me]] });
