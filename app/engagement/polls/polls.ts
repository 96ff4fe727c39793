/*
 * Declares polls as a kind of record: fields, row actions, list, create, edit and view pages, and
 * two variants, one to extend a poll and one to vote on it. The vote variant keeps the chosen
 * option in $vote and the person's own words in $optionsText. The helpers above the declaration
 * read those two values with the record to decide whether the text field appears, which rule
 * complains and what is sent. Much of the rest is shared with other consultations through the
 * imported builders.
 */
import { inject } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import { listPageNamesEnum } from '../../../domain/constants/list-page-names.ts';
import { DEFAULT_WINDOW_MINUTES, organizerIdOf } from '../../../domain/engagement/consultations/consultation.ts';
import {
  asksForText,
  chosenOption,
  LONGEST_OPTION,
  poll,
  type Poll,
  pollVote,
  type VoteChoice,
} from '../../../domain/engagement/polls/poll.ts';
import { DatesService } from '../../core/dates/dates-service.ts';
import { RightsService } from '../../core/rights/rights-service.ts';
import { fixed, text } from '../../framework/columns/column.ts';
import type { FormContext } from '../../framework/forms/form-context.ts';
import type { KindBlock } from '../../framework/forms/form-declaration.ts';
import { kind } from '../../framework/kinds/kind.ts';
import { listBlock } from '../../framework/lists/list-block.ts';
import { consultationActions, toList } from '../consultations/consultation-actions.ts';
import {
  audienceFields,
  extending,
  toRead,
  unlessEmpty,
  withAccount,
  withOrganizerId,
} from '../consultations/consultation-fields.ts';
import { CONSULTATION_LINES, consultationList } from '../consultations/consultation-list.ts';
import { participants } from '../consultations/participants.ts';

const BASE = '/polls/polls';
const shared = consultationActions<Poll>(({ count_votes }) => count_votes);
/**
 * The cell joins the option and the voter's own words. Option "Other" with the words "Tea" gives
 * "Other: Tea"; if either part is empty it is dropped along with the colon.
 */
const voters = participants(pollVote, poll, 'POLL.VOTERS', [fixed(text('poll_option.poll_option', 'POLL.OPTION'))], {
  'poll_option.poll_option': ({ poll_option, optionsText }) =>
    [poll_option?.poll_option, optionsText].filter(Boolean).join(': '),
});
// Guests and fans see the figures, but not the people.
const voterList: KindBlock<Poll> = listBlock(voters, { when: () => inject(RightsService).can('PEOPLE', 'VIEW') });
/**
 * One object serves two places, $results on the poll and $outcome in the extend variant, so a
 * change here shows in both. The component is loaded only when the block is drawn.
 */
const results: KindBlock<Poll> = {
  block: () => import('./poll-results.component.ts').then((file) => file.PollResultsComponent),
  title: 'CONSULTATIONS.RESULTS',
  in: ['view'],
};

/**
 * Applies the same chosenOption test as the vote control, so a choice that the control no longer
 * shows as picked also counts as missing in the rules. Without a record there is no choice either.
 */
const chosenIn = ({ record, values }: FormContext<Poll>) =>
  record && chosenOption(record, values['$vote'] as VoteChoice | undefined);

/**
 * Returns the message itself, the translated field name followed by the translated complaint. It
 * calls inject, so it must run in an injection context.
 */
function nothingChosen(context: FormContext<Poll>): string | undefined {
  const texts = inject(TranslateService);
  if (chosenIn(context)) return undefined;
  return `${texts.instant('COMMON_FIELDS.ANSWER')}${texts.instant('COMMON_VALIDATION_MESSAGES.VALID_NOBLANK')}`;
}

/**
 * True only when the chosen option asks for the person's own words, so the text field comes and
 * goes with the choice.
 */
const isFreeText = (context: FormContext<Poll>) => !!context.record && asksForText(context.record, chosenIn(context));
/**
 * Tells two cases apart: undefined means that no text is asked for, and an empty string that it is
 * asked for but blank. Typing "  " ends as "" after the trim.
 */
const typedText = (context: FormContext<Poll>) =>
  isFreeText(context) ? ((context.values['$optionsText'] as string | null) ?? '').trim() : undefined;
/**
 * Compares with the empty string exactly, since a test for any falsy value would also reject votes
 * for options that need no text.
 */
const nothingTyped = (context: FormContext<Poll>) =>
  typedText(context) === '' ? 'NEW_LANGUAGE_VARIABLES.PLEASE_TYPE_SOMETHING' : undefined;

/**
 * The record must be there, as its start time is read without a check. The result is the formatted
 * start, a space and the zone code of the logged-in user.
 */
function startWithZone({ record }: FormContext<Poll>): string {
  const dates = inject(DatesService);
  const zone = dates.getLoginUserTimeZoneDateFormat().timeZoneCode;
  return `${dates.dbTimezoneFormatWithHours(record!.start_datetime)} ${zone}`;
}

export const polls = kind(poll, {
  page: 'POLLS',
  rightsPage: 'POLL',
  title: 'COMMON_PAGE_TITLES.POLLS',
  recordTitle: 'COMMON_PAGE_TITLES.POLL',
  base: BASE,
  paths: { list: `${BASE}/list` },
  fields: {
    poll_name: { label: 'POLL.NAME', in: ['create', 'edit'] },
    question: { label: 'COMMON_FIELDS.QUESTION', wide: true },
    poll_options: {
      label: 'POLL.OPTIONS',
      control: () => import('./options-field.component.ts').then((file) => file.OptionsFieldComponent),
      readsItself: true,
      wide: true,
    },
    has_open_option: { label: 'POLL.OPEN_OPTION', wide: true, in: ['create', 'edit'] },
    $vote: {
      label: 'POLL.OPTIONS',
      // The empty "in" names no ordinary page; the vote variant brings this field and $optionsText
      // in through its "only" list.
      control: () => import('./poll-vote.component.ts').then((file) => file.PollVoteComponent),
      wide: true,
      in: [],
    },
    $optionsText: {
      label: 'POLL.OWN_WORDS',
      control: 'text',
      max: LONGEST_OPTION,
      wide: true,
      when: isFreeText,
      in: [],
    },
    description: { label: 'COMMON_FIELDS.DESCRIPTION', when: unlessEmpty('description') },
    $results: results,
    ...audienceFields<Poll>(poll),
    status: { label: 'CONSULTATIONS.ACTIVATION', in: ['edit'] },
    poll_image_path: { label: 'CONSULTATIONS.PICTURE', frame: 'free', when: unlessEmpty('poll_image_name') },
    $voters: voterList,
  },
  actions: {
    VOTE: {
      label: 'COMMON_BUTTONS.BUTTON_VOTE',
      when: ({ pollVoteEnable }) => !!pollVoteEnable,
      guest: 'sign-in',
      go: (one, { pathTo }) => pathTo('vote', one),
      view: true,
    },
    VIEW: {},
    EDIT: shared.edit,
    EXTEND: shared.extend,
    CHECKBOX2: { ...shared.enable, view: true },
    CANCELLED: { ...shared.cancel, after: toList },
    DELETE: { ...shared.remove, logAs: 'deleteListview' },
    BACK: { label: 'COMMON_BUTTONS.BUTTON_CLOSE' },
  },
  list: {
    ...consultationList<Poll>('startDateTime_zone', 'endDateTime_zone'),
    columns: 'getPollsColumnHeaders',
    rowPage: listPageNamesEnum.POLLS,
    lines: ['poll_name', ...CONSULTATION_LINES],
    links: ['poll_name'],
    // Folder "a/b" and name "c.png" give "a/b/c.png". Without a name there is no picture, even if
    // a folder is set.
    picture: ({ poll_image_path: folder, poll_image_name: name }) => (name ? `${folder}/${name}` : undefined),
    tiles: ['POLLS', 'STATS'],
    empty: 'POLL.EMPTY',
  },
  create: { start: () => ({ poll_options: [{ poll_option: '' }] }) },
  edit: { start: withOrganizerId, title: ({ poll_name }) => poll_name },
  view: {},
  variants: {
    extend: extending<Poll>(DEFAULT_WINDOW_MINUTES, [], {
      ...toRead('question'),
      $outcome: results,
      $voted: voterList,
    }),
    vote: {
      saves: 'edit',
      label: 'COMMON_BUTTONS.BUTTON_VOTE',
      right: withAccount('VOTE'),
      action: 'vote',
      only: ['$vote', '$optionsText'],
      fields: {
        ...toRead('description', 'group', 'organizer', 'end_datetime', 'is_randomize', 'poll_image_path'),
        start_datetime: { control: 'shown', derive: undefined, view: { text: startWithZone } },
      },
      rules: [nothingChosen, nothingTyped],
      // Builds the request from the record and the two vote values. Words typed before switching
      // to an option that takes none are left out, because typedText is then undefined.
      body: (context) => {
        const one = context.record!;
        return {
          enterprise: one.enterprise,
          poll: { poll_id: one._id, poll_name: one.poll_name },
          poll_option: context.values['$vote'],
          organizer_id: organizerIdOf(one),
          optionsText: typedText(context),
        };
      },
      buttons: [{ label: 'COMMON_BUTTONS.BUTTON_VOTE', when: ({ record }) => !!record?.pollVoteEnable }],
      toast: 'POLL.VOTE_COUNTED',
    },
  },
});
