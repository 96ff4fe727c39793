import { nameMaxLength } from '../../constants/figures.ts';
import { flag, image, lines, number, text, object } from '../../records/fields.ts';
import { core } from '../../records/record-core.ts';
import {
  type Consultation,
  CONSULTATION_INDEXES,
  consultationFields,
  consultationPeriod,
  consultationRules,
  consultationTabs,
  type Participation,
  participationCore,
  runs,
} from '../consultations/consultation.ts';

export interface PollOption {
  /** The option's place in the stored poll. */
  poll_option_id?: number;
  poll_option: string;
}

export interface Poll extends Consultation {
  poll_name: string;
  question: string;
  poll_options: PollOption[];
  /** The last option is one like "Other": who chooses it says what they mean. */
  has_open_option?: boolean;
  poll_image_path?: string;
  poll_image_name?: string;
  count_votes?: number;
  /** In replies. */
  pollVoteEnable?: boolean;
}

export interface PollVote extends Participation {
  poll: { poll_id: number; poll_name: string };
  /** Shown to the voter and to those who run the poll. */
  poll_option?: PollOption;
  /** What was typed for the open option. Shown like the option, and not counted. */
  optionsText?: string;
}

export const FEWEST_OPTIONS = 2;
export const LONGEST_OPTION = 200;
export const REPEATED_OPTION = 'COMMON_VALIDATION_MESSAGES.VALID_FILL_UNIQUE_OPTION';

export const poll = core<Poll>({
  path: 'polls',
  display: 'poll_name',
  search: ['poll_name', 'question', 'organizer.f_name', 'organizer.l_name'],
  page: 'POLL',
  fields: {
    poll_name: text({ required: true, max: nameMaxLength }),
    question: text({ required: true, max: 400 }),
    ...consultationFields('POLL_STATUSES'),
    poll_image_path: image('pollImage', 'poll_image_name'),
    poll_options: lines<PollOption>({
      withoutIds: true,
      min: FEWEST_OPTIONS,
      max: 50,
      fields: { poll_option_id: number(), poll_option: text({ required: true, max: LONGEST_OPTION }) },
    }),
    has_open_option: flag(false),
    is_canceled: flag(false, { owned: true }),
    is_deleted: flag(false, { owned: true }),
    tally: object({ owned: true }),
    count_votes: number({ owned: true }),
  },
  actions: {
    ...consultationRules<Poll>(({ count_votes }) => count_votes, 'CANCEL'),
    DELETE: { when: runs },
  },
  rules: [
    consultationPeriod,
    ({ poll_options = [] }) =>
      repeatsAnOption(poll_options.map(({ poll_option }) => poll_option))
        ? { text: REPEATED_OPTION, field: 'poll_options' }
        : undefined,
  ],
  owners: ['organizer.user_profile_id'],
  indexed: CONSULTATION_INDEXES,
  tabs: consultationTabs,
  tiles: {
    TOTAL_POLLS: {},
    TOTAL_POLLS_ONGOING: consultationTabs.ACTIVE,
    TOTAL_POLLS_FUTURE: consultationTabs.FUTURE,
    TOTAL_POLLS_CLOSED: consultationTabs.CLOSED,
  },
});

export const pollVote = core<PollVote>({
  ...participationCore,
  path: 'pollvotes',
  page: 'POLL',
  counters: [{ on: poll, by: 'consultation_id', count: { count_votes: () => true } }],
});

/** What a voter has chosen, with the question that they were asked. */
export interface VoteChoice extends PollOption {
  readonly question?: string;
}

/**
 * The chosen option, unless the poll was changed since the voter opened it. Ids are places, so the texts must fit, too.
 */
export const chosenOption = ({ question, poll_options }: Poll, chosen?: VoteChoice): PollOption | undefined =>
  (chosen?.question ?? question) === question
    ? poll_options.find(
        ({ poll_option_id, poll_option }) =>
          poll_option_id === chosen?.poll_option_id && poll_option === chosen?.poll_option,
      )
    : undefined;

export const asksForText = ({ has_open_option, poll_options }: Poll, chosen?: PollOption): boolean =>
  !!has_open_option && chosen?.poll_option_id === poll_options.length - 1;

/** Texts that differ in case or in surrounding blanks are different options. */
export const repeatsAnOption = (texts: readonly string[]): boolean => {
  const filled = texts.filter(Boolean);
  return new Set(filled).size < filled.length;
};
