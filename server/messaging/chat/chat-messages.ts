import {
  chatMessage,
  LARGEST_PAGE,
  mayEdit,
  MESSAGE_TILES,
  type ChatMessage,
  type MessagePage,
} from '../../../domain/messaging/chat/chat-message.ts';
import type { Participant } from '../../../domain/messaging/chat/conversation.ts';
import { addFilePasses } from '../../engine/files/file-passes.ts';
import { outsideArchives } from '../../admin/config/data-archives.ts';
import { notFound } from '../../engine/http/refusal.ts';
import { action, type ActionRequest, type AnyCollection, collection } from '../../engine/records/collection.ts';
import type { Condition } from '../../engine/records/conditions.ts';
import { present } from '../../engine/records/present-records.ts';
import type { Work } from '../../engine/work.ts';
import { enterRoom, inRoom, mayChat, participantsOnly } from './chat-access.ts';
import { readersOf } from './message-info.ts';
import { afterMessage, deleteMessage, FORWARDED, forwardMessages, prepareMessage } from './message-writing.ts';
import { participantsById } from './participants.ts';

type Request = ActionRequest<ChatMessage>;

const PAGE_SIZE = 40;
const DAY = 86_400_000;

const served = (work: Work): AnyCollection => work.server.collection(chatMessage.path)!;
const lastDays = (work: Work, days: number): Condition => ({
  path: 'createdAt',
  from: new Date(work.now.getTime() - days * DAY).toISOString(),
});

const unarchived = (work: Work) =>
  outsideArchives(work, 'conversation_messages', ({ archived_through }) => [
    { path: '_id', to: String(archived_through) },
  ]);

function narrowedBy({ search, sender, kind }: Request['query']): Condition[] {
  return [
    ...(search ? [{ search }] : []),
    ...(sender ? [{ path: 'created_by._id', is: sender }] : []),
    ...(kind ? [{ path: 'message_type.lookup_name', is: kind }] : []),
  ];
}

/** The newest messages between two ids. It counts nothing, so that a long history costs no more than a short one. */
async function messagesOfRoom({ work, query }: Request): Promise<MessagePage> {
  const room = await enterRoom(work, query['message_room']);
  const days = /^ACTIVITY_(\d{1,3})$/.exec(query['period'] ?? '')?.[1];
  const limit = query['after'] ? LARGEST_PAGE : PAGE_SIZE;
  const between = { path: '_id', from: query['after'] && String(Number(query['after']) + 1), to: query['before'] };
  const found = await work.records.find(
    chatMessage,
    {
      all: [
        inRoom(room),
        between,
        ...(await unarchived(work)),
        ...narrowedBy(query),
        ...(days ? [lastDays(work, Number(days))] : []),
      ],
    },
    { sort: '_id$-1', limit: limit + 1 },
  );
  const rows = await present(served(work), found.slice(0, limit).reverse(), work, room.enterprise);
  return { rows, hasMore: found.length > limit };
}

async function countMessages({ work, query }: Request): Promise<Record<string, number>> {
  const room = await enterRoom(work, query['message_room']);
  const periods = Object.entries(MESSAGE_TILES).filter(([, days]) => days);
  const { total, ...counts } = await work.records.count(
    chatMessage,
    { all: [inRoom(room), ...(await unarchived(work)), ...narrowedBy(query)] },
    Object.fromEntries(periods.map(([tile, days]) => [tile, lastDays(work, days)])),
  );
  return { TOTAL_MESSAGES: total, ...counts };
}

/** Whoever has written what the room shows, also those who have left since. */
async function sendersIn({ work, query }: Request): Promise<Participant[]> {
  const room = await enterRoom(work, query['message_room']);
  const shown = { all: [inRoom(room), ...(await unarchived(work))] };
  const ids = await work.records.idsAt(chatMessage, shown, 'created_by._id');
  return [...(await participantsById(work, ids)).values()];
}

export default collection(chatMessage, {
  access: {
    read: 'external',
    create: ({ work }) => mayChat(work),
    change: ({ work, record: message }) => mayEdit(message!, work.caller.profileId),
    remove: 'nobody',
    fields: [
      'message_room',
      'message_text',
      'message_type',
      'message_file_path',
      'file_title',
      'parent_message_id',
      'seen_message_id',
      'taggedusers',
      'offline_msg_id',
    ],
  },
  visible: async ({ work, query }) => ({
    all: [await participantsOnly(work), ...(query ? await unarchived(work) : [])],
  }),
  beforeWrite: prepareMessage,
  afterWrite: ({ record, work, before }) => afterMessage(record, work, before),
  async present({ records: messages, work }) {
    const ids = messages.flatMap((one) => one.parent_message_id ?? []);
    const parents = ids.length ? await work.records.find(chatMessage, { path: '_id', is: ids }) : [];
    for (const parent of parents) addFilePasses(served(work), parent, work);
    const senders = await participantsById(
      work,
      messages.flatMap((one) => one.created_by?._id ?? []),
    );
    for (const one of messages) {
      one.parent_message = parents.find(({ _id }) => _id === one.parent_message_id);
      one.created_by = senders.get(one.created_by?._id ?? 0) ?? one.created_by;
    }
  },
  reads: {
    room: { openTo: 'external', run: messagesOfRoom },
    counts: { openTo: 'external', run: countMessages },
    senders: { openTo: 'external', run: sendersIn },
    readers: { openTo: 'own', run: readersOf },
  },
  actions: {
    delete: {
      openTo: 'own',
      run: ({ work, record }) => (record ? deleteMessage(work, record) : Promise.reject(notFound())),
    },
    forward: action({ openTo: 'external', takes: FORWARDED, run: forwardMessages }),
  },
});
