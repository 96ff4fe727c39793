import { chatMessage, type ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { groupRoom, personalRoom } from '../../../domain/messaging/chat/chat-rooms.ts';
import { conversation, lastMessageOf } from '../../../domain/messaging/chat/conversation.ts';
import { escaped, piecesOf, plainText, tagMarkup } from '../../../domain/messaging/chat/message-text.ts';
import { readPosition } from '../../../domain/messaging/chat/read-position.ts';
import { DEMO_ENTERPRISES, PLATFORM } from '../../admin/tenants/demo-enterprises.ts';
import { keepScene, type Scene } from '../../admin/tenants/scenes.ts';
import { seed } from '../../engine/seeds/seed.ts';
import { demoCommunity } from '../../social/index.ts';
import { readUpTo, START } from './read-positions.ts';

/** `tags` is the account whose name stands for "@". `quotes` answers the line before. */
type Line = readonly [
  hoursAgo: number,
  from: string,
  text: string,
  more?: { scene?: Scene; tags?: string; quotes?: true },
];

interface FirstConversation {
  /** A group's name, or else the two accounts. */
  readonly among: string | readonly [string, string];
  readonly lines: readonly Line[];
  /** How many of the last lines a person has not read. */
  readonly unread?: Readonly<Record<string, number>>;
}

const CONVERSATIONS: Readonly<Record<number, readonly FirstConversation[]>> = {
  1: [
    {
      among: 'Basketball',
      unread: { 'ridge.member': 3, 'ridge.admin': 2, 'demo.user': 4 },
      lines: [
        [
          220,
          'ridge.coach',
          'Well played, all of you. Sixteen points down and you never stopped running.',
          { scene: 'match' },
        ],
        [219.8, 'leo.martins', 'That last three-pointer!'],
        [27, 'ridge.coach', 'The minibus leaves at 8:15 on Saturday, from the main gate. Bring both kits.'],
        [26.9, 'aisha.khan', 'Is there room for my brother? He keeps the score.', { quotes: true }],
        [26.7, 'ridge.coach', 'One seat is left, it is his.'],
        [2.5, 'ridge.athlete', '@ can you bring the spare balls? Mine are flat.', { tags: 'ridge.member' }],
        [2.4, 'ben.okafor', 'I have a pump, if that helps.'],
        [2.2, 'wes.carter', 'See you all at training.'],
      ],
    },
    {
      among: ['ridge.member', 'ridge.coach'],
      unread: { 'ridge.member': 1 },
      lines: [
        [50, 'ridge.member', 'I will be ten minutes late on Thursday, Science Club runs over.'],
        [49.7, 'ridge.coach', 'No problem. Warm up on your own and join the second drill.'],
        [5, 'ridge.member', 'Do we know yet whom we play in the next round?'],
        [1, 'ridge.coach', 'Lakeside, at home. I will put the draw on the board tomorrow.', { quotes: true }],
      ],
    },
    {
      among: ['ridge.member', 'hana.sato'],
      lines: [
        [30, 'hana.sato', 'The wind sensor works! Look at the bench.', { scene: 'workshop' }],
        [29.9, 'ridge.member', 'Brilliant. What was wrong with it?'],
        [29.8, 'hana.sato', 'Two wires swapped. I would rather not say by whom.'],
        [29.7, 'ridge.member', 'Fair 😄 Roof on Thursday, then.'],
      ],
    },
    {
      among: "Parents' Circle",
      lines: [
        [100, 'ridge.admin', 'Parents’ evening is on the 14th, from 17:00. Please book your slots by Friday.'],
        [8, 'ridge.office', 'The north car park is closed next week. Please use the gate on Mill Lane.'],
      ],
    },
    {
      among: 'Staff Room',
      unread: { 'ridge.admin': 1, 'demo.admin': 2 },
      lines: [
        [7, 'ridge.coach', 'Who has the key to the minibus?'],
        [6.8, 'grace.liu', 'I do, sorry. It will be in the office by lunch.', { quotes: true }],
        [3, 'daniel.reyes', '@ could somebody cover my third period on Monday?', { tags: 'ridge.admin' }],
      ],
    },
    {
      among: ['ridge.admin', 'ridge.office'],
      unread: { 'ridge.admin': 1 },
      lines: [
        [28, 'ridge.admin', 'Have the new timetables gone out?'],
        [27.5, 'ridge.office', 'This morning, to all families.'],
        [0.5, 'ridge.office', 'The printer for the fair posters needs an answer by four.'],
      ],
    },
    {
      among: 'All',
      lines: [
        [75, 'ridge.admin', 'Welcome back, everybody. The library is open again from Monday.', { scene: 'books' }],
      ],
    },
  ],
  2: [
    {
      among: 'Garden Club',
      lines: [
        [26, 'ella.novak', 'The bulbs have arrived. Who can dig on Wednesday?'],
        [25, 'priya.raman', 'Count me in, I will bring gloves.', { quotes: true }],
      ],
    },
  ],
  3: [
    {
      among: 'All',
      unread: { 'harbour.employee': 1 },
      lines: [
        [52, 'harbour.admin', 'The fire drill is on Tuesday at 10:00. We meet on the quay.', { scene: 'quay' }],
        [4, 'ingrid.solberg', 'The crane in hall 3 is back in service.'],
      ],
    },
    {
      among: ['harbour.employee', 'harbour.admin'],
      unread: { 'harbour.admin': 1 },
      lines: [
        [29, 'harbour.admin', 'Could you take the early shift on Friday?'],
        [28, 'harbour.employee', 'Yes, if I can leave at two.'],
        [27.9, 'harbour.admin', 'Agreed, and thank you.'],
        [1.5, 'harbour.employee', 'I have handed in last week’s hours.'],
      ],
    },
  ],
  4: [
    {
      among: 'All',
      lines: [
        [31, 'ruth.ellison', 'We need two more pairs of hands for Saturday’s book sale.'],
        [30, 'theo.grant', 'I can do the morning.', { quotes: true }],
      ],
    },
  ],
  0: [
    {
      among: 'All',
      lines: [[20, 'super.admin', 'Maintenance is planned for Sunday at 06:00 and will take ten minutes.']],
    },
  ],
};

const HOUR = 3_600_000;

export default seed('conversations', 30, async ({ work, add, addAll, enterprise, lookup }) => {
  for (const demo of [PLATFORM, ...DEMO_ENTERPRISES]) {
    const cast = await demoCommunity(work, demo.id);
    const idOf = (account: string) => cast.person(account)._id;
    for (const { among, lines, unread = {} } of CONVERSATIONS[demo.id] ?? []) {
      const people =
        typeof among === 'string'
          ? { group_id: cast.group(among)._id, message_room: groupRoom(cast.group(among)._id) }
          : {
              user1_id: idOf(among[0]),
              user2_id: idOf(among[1]),
              message_room: personalRoom(idOf(among[0]), idOf(among[1])),
            };
      const place = { enterprise: enterprise(demo.id), ...people };
      const { _id } = await add(conversation, { ...place, blocked_user_profile_id: '', message_count: lines.length });
      const messages: ChatMessage[] = [];
      for (const [hoursAgo, from, text, { scene, tags, quotes } = {}] of lines) {
        const picture = scene && (await keepScene(work, chatMessage, demo, scene));
        const message_text = escaped(text).replace('@', tags ? tagMarkup(`@${cast.person(tags).f_name}`) : '@');
        const at = new Date(work.now.getTime() - hoursAgo * HOUR).toISOString();
        const message = await add(chatMessage, {
          ...place,
          conversation: { conversation_id: _id },
          message_number: messages.length + 1,
          previousMessageId: messages.at(-1)?._id,
          parent_message_id: quotes && messages.at(-1)?._id,
          message_text,
          plain_text: plainText(piecesOf(message_text)),
          message_type: lookup('DOCUMENT_TYPES', picture ? 'IMAGE' : 'TEXT'),
          message_file_path: picture?.folder,
          message_file_name: picture?.file,
          taggedusers: tags ? [cast.named(tags)] : [],
          created_by: cast.author(from),
          createdAt: at,
          updatedAt: at,
        });
        messages.push(message);
      }
      const last = messages.at(-1)!;
      await work.records.update(conversation, _id, { ...lastMessageOf(last), updatedTime: last.createdAt });
      const positions = (typeof among === 'string' ? cast.members(among) : among).flatMap((account) => {
        const read = messages[lines.length - 1 - (unread[account] ?? 0)];
        if (!read) return [];
        const tagged_in = messages
          .filter((one, i) => one._id > read._id && lines[i]![3]?.tags === account)
          .map((one) => one._id);
        const position = {
          ...START,
          ...readUpTo(START, read, new Date(Date.parse(read.createdAt) + HOUR / 12)),
          tagged_in,
        };
        return {
          ...position,
          enterprise: place.enterprise,
          message_room: place.message_room,
          user_profile_id: idOf(account),
        };
      });
      await addAll(readPosition, positions);
    }
  }
});
