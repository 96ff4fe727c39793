import { object, text } from '../../../domain/records/fields.ts';
import {
  asksForText,
  chosenOption,
  LONGEST_OPTION,
  poll,
  type Poll,
  pollVote,
  type PollVote,
  type VoteChoice,
} from '../../../domain/engagement/polls/poll.ts';
import { badRequest, tooLong } from '../../engine/http/refusal.ts';
import { collection } from '../../engine/records/collection.ts';
import { oversees, whereCallerIs } from '../../engine/records/where-caller.ts';
import {
  answering,
  changedMeanwhile,
  type ConsultationKind,
  consultationOptions,
  participationOptions,
  verifying,
} from '../consultations/consultation-collection.ts';

const kind: ConsultationKind = {
  core: poll,
  participations: pollVote,
  page: 'POLLS',
  statuses: 'POLL_STATUSES',
  counter: 'count_votes',
  flag: 'pollVoteEnable',
  invitation: {
    en: '{actor} invites you to vote in {name}',
    hd: '{actor} ने आपको {name} में वोट देने के लिए आमंत्रित किया',
    sp: '{actor} te invita a votar en {name}',
    te: '{actor} మిమ్మల్ని {name}లో ఓటు వేయడానికి ఆహ్వానించారు',
  },
};
const shared = consultationOptions<Poll>(kind);

function typedIn({ optionsText }: Record<string, unknown>): string {
  const text = typeof optionsText === 'string' ? optionsText.trim() : '';
  if (!text) throw badRequest('This option needs a text');
  if (text.length > LONGEST_OPTION) throw tooLong(LONGEST_OPTION);
  return text;
}

export default [
  collection<Poll>(poll, {
    ...shared,
    sortAs: { startDateTime_zone: 'start_datetime', endDateTime_zone: 'end_datetime' },
    async beforeWrite(write) {
      const { draft } = write;
      await shared.beforeWrite(write);
      if (!draft.poll_options) return;
      const texts = draft.poll_options.map(({ poll_option }) => poll_option);
      draft.poll_options = texts.map((poll_option, poll_option_id) => ({ poll_option_id, poll_option }));
    },
    reads: { ...shared.reads, verify: verifying(kind, (data) => ({ result: { data } })) },
    actions: {
      ...shared.actions,
      vote: answering(kind, 'VOTE', { poll_option: object(), optionsText: text() }, (one: Poll, values) => {
        const { _id, poll_name } = one;
        const chosen = chosenOption(one, values.poll_option as VoteChoice | undefined);
        if (!chosen) throw changedMeanwhile();
        const optionsText = asksForText(one, chosen) ? typedIn(values) : undefined;
        return {
          fields: { poll: { poll_id: _id, poll_name }, poll_option: chosen, optionsText },
          counted: [chosen.poll_option_id!],
        };
      }),
    },
  }),

  collection<PollVote>(pollVote, {
    ...participationOptions,
    inside: { collection: 'polls', by: 'consultation_id' },
    visible: ({ work }) => whereCallerIs(work, 'members'),
    hidden: async ({ work, record: vote, listedIn }) =>
      [vote?.created_by?._id, vote?.organizer_id].includes(work.caller.profileId) ||
      (await oversees(work, listedIn, 'POLL', 'EDIT'))
        ? []
        : ['poll_option', 'optionsText'],
  }),
];
