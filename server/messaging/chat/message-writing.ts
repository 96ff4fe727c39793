import { extname } from 'node:path';
import { sentKindOf } from '../../../domain/media/media-kind.ts';
import {
  chatMessage,
  hasSeenAll,
  isFrom,
  kindOf,
  LONGEST_MESSAGE,
  MOST_FORWARDED,
  type ChatMessage,
  type MessageKind,
} from '../../../domain/messaging/chat/chat-message.ts';
import { conversation, lastMessageOf, type StoredConversation } from '../../../domain/messaging/chat/conversation.ts';
import { markupOf, piecesOf, plainText } from '../../../domain/messaging/chat/message-text.ts';
import type { LookupRef, NamedPerson } from '../../../domain/records/references.ts';
import { group } from '../../../domain/social/groups/group.ts';
import { lookupRef } from '../../admin/config/lookup-ref.ts';
import { keepFile } from '../../engine/files/stored-files.ts';
import { badRequest, missing, notFound, notValid, tooLong } from '../../engine/http/refusal.ts';
import { list, type ValuesOf } from '../../../domain/records/fields.ts';
import { oncePer } from '../../engine/once-per.ts';
import type { ActionRequest, Draft } from '../../engine/records/collection.ts';
import type { BeforeWrite } from '../../engine/records/hooks.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import { dropFiles } from '../../engine/records/uploads.ts';
import type { Server } from '../../engine/server.ts';
import type { Work } from '../../engine/work.ts';
import { notify, withdraw } from '../../notifications/index.ts';
import { named, talkersIn } from '../../social/index.ts';
import { reachablePeople } from '../reachable-people.ts';
import { announce } from './announcements.ts';
import { checkMayWrite, holdRoom, inRoom, type Room } from './chat-access.ts';
import { movePositions, readUpTo, type Position } from './read-positions.ts';

const MOST_FORWARD_TARGETS = 20;

/** The codes keep their ids, so each is read once. */
const typesOf = oncePer((_server: Server): Partial<Record<MessageKind, LookupRef>> => ({}));

const typeOf = async (work: Work, kind: MessageKind): Promise<LookupRef> =>
  (typesOf(work.server)[kind] ??= await lookupRef(work, 'DOCUMENT_TYPES', kind));

const placeIn = (room: StoredConversation): Draft<ChatMessage> => ({
  enterprise: room.enterprise,
  conversation: { conversation_id: room._id },
  message_room: room.message_room,
  message_number: room.message_count + 1,
  previousMessageId: room.last_message_id,
  user1_id: room.user1_id,
  user2_id: room.user2_id,
  group_id: room.group_id,
});

async function taggedMembers(work: Work, room: Room, sent: readonly NamedPerson[] = []): Promise<NamedPerson[]> {
  if (room.group_id === undefined || !sent.length) return [];
  const asked = sent.map(({ user_profile_id }) => Number(user_profile_id)).filter(Number.isSafeInteger);
  const members = [...(await talkersIn(work, room.group_id, asked))];
  return (await reachablePeople(work, members, room.group_id)).map(named);
}

/** Checks and completes a new or edited message. */
export async function prepareMessage({ draft, work, before }: BeforeWrite<ChatMessage>): Promise<void> {
  const room = await holdRoom(work, (before ?? draft).message_room);
  await checkMayWrite(work, room);
  const pieces = piecesOf(draft.message_text ?? before?.message_text ?? '');
  draft.message_text = markupOf(pieces);
  draft.plain_text = plainText(pieces);
  const fileName = draft.message_file_name ?? before?.message_file_name;
  if (!pieces.length && !fileName) throw missing('message_text');
  if (draft.plain_text.length > LONGEST_MESSAGE) throw tooLong(LONGEST_MESSAGE, 'message_text');
  const claimed = (draft.message_type ?? before?.message_type)?.lookup_name;
  const kind = fileName ? sentKindOf(fileName, claimed) : 'TEXT';
  draft.message_type = await typeOf(work, kind);
  draft.taggedusers = await taggedMembers(work, room, draft.taggedusers || before?.taggedusers);
  if (before) {
    const { message_room, parent_message_id, seen_message_id, offline_msg_id } = before;
    Object.assign(draft, { message_room, parent_message_id, seen_message_id, offline_msg_id, editSend: true });
    return;
  }
  // The file is in the folder of the enterprise that the request named.
  if (draft.enterprise!.enterprise_id !== room.enterprise.enterprise_id) throw notValid('message_room');
  const parentId = draft.parent_message_id;
  if (parentId && !(await work.records.first(chatMessage, { all: [inRoom(room), { path: '_id', is: parentId }] })))
    throw notFound();
  Object.assign(draft, placeIn(room), { parent_message_id: parentId || undefined });
}

const taggedIds = (message?: ChatMessage) =>
  (message?.taggedusers ?? []).map(({ user_profile_id }) => user_profile_id).filter((id) => !isFrom(message!, id));

async function noteTags(work: Work, room: Room, message: ChatMessage, before?: ChatMessage): Promise<void> {
  const [now, earlier] = [taggedIds(message), taggedIds(before)];
  const added = now.filter((id) => !earlier.includes(id));
  const gone = earlier.filter((id) => !now.includes(id));
  const withoutTag = ({ tagged_in }: Position) => ({ tagged_in: tagged_in.filter((one) => one !== message._id) });
  const withTag = ({ tagged_in, last_read_message_id }: Position) =>
    message._id > last_read_message_id ? { tagged_in: [...tagged_in, message._id] } : undefined;
  if (added.length || gone.length)
    await movePositions(
      work,
      room,
      new Map([...gone.map((id) => [id, withoutTag] as const), ...added.map((id) => [id, withTag] as const)]),
    );
  const once = `mention:${room._id}:${message._id}`;
  if (gone.length) await withdraw(work, { page: 'MESSAGES', id: room._id!, once, to: gone });
  if (!added.length) return;
  await notify(work, {
    to: added,
    enterprise: room.enterprise,
    about: { page: 'MESSAGES', id: room._id!, name: (await work.records.get(group, room.group_id!))!.group_name },
    type: 'MENTION',
    text: {
      en: '{actor} mentioned you in {name}',
      hd: '{actor} ने {name} में आपका उल्लेख किया',
      sp: '{actor} te mencionó en {name}',
      te: '{actor} {name}లో మిమ్మల్ని ప్రస్తావించారు',
    },
    route: `/messages/messages/list/group/${room.group_id}`,
    once,
  });
}

const withoutFilePlace = ({ message_file_path, ...message }: ChatMessage): ChatMessage => message;

/** What follows a written, edited or deleted message: the conversation's summary, the counts, the announcement. */
export async function afterMessage(message: ChatMessage, work: Work, before?: ChatMessage): Promise<void> {
  const { records } = work;
  const room = (await records.hold(conversation, message.conversation.conversation_id))!;
  if (!before) {
    await records.update(conversation, room._id, {
      ...lastMessageOf(message),
      message_count: message.message_number,
      updatedTime: message.createdAt,
    });
    // What others wrote while the message waited for a connection stays unread.
    const read = (position: Position) =>
      hasSeenAll(message) || position.read_count === message.message_number - 1
        ? readUpTo(position, message, work.now)
        : { read_count: position.read_count + 1 };
    await movePositions(work, room, new Map([[work.caller.profileId, read]]));
  } else if (room.last_message_id === message._id) await records.update(conversation, room._id, lastMessageOf(message));
  await noteTags(work, room, message, before);
  const parent = message.parent_message_id ? await records.get(chatMessage, message.parent_message_id) : undefined;
  await announce(work, room, { ...withoutFilePlace(message), parent_message: parent && withoutFilePlace(parent) });
}

/** The message keeps its place; its text and its file are gone for good. */
export async function deleteMessage(work: Work, message: ChatMessage): Promise<ChatMessage> {
  if (message.is_deleted) return message;
  await holdRoom(work, message.message_room);
  dropFiles(chatMessage, message, work);
  const deleted = await work.records.update(chatMessage, message._id, {
    is_deleted: true,
    deleteDate: work.now.toISOString(),
    message_text: '',
    plain_text: '',
    message_file_path: undefined,
    message_file_name: undefined,
    file_title: undefined,
    parent_message_id: undefined,
    taggedusers: [],
  });
  await afterMessage(deleted, work, message);
  return deleted;
}

function valuesIn(list: unknown, key: string, most: number): unknown[] {
  if (!Array.isArray(list) || !list.length || list.length > most) throw badRequest(`Between 1 and ${most} are taken`);
  return [...new Set(list.map((entry) => (entry as Record<string, unknown> | null)?.[key]))];
}

/** Each copy gets a file of its own, so that deleting the original leaves it alone. */
async function copyOfFile(work: Work, { message_file_path, message_file_name }: ChatMessage, room: Room) {
  if (!message_file_name) return {};
  const data = await work.server.privateFiles.find(`${message_file_path}/${message_file_name}`);
  if (!data) throw notFound();
  const extension = extname(message_file_name).slice(1);
  const { folder, file } = await keepFile(work, chatMessage, {}, room.enterprise.enterprise_id, data, extension);
  return { message_file_path: folder, message_file_name: file };
}

export const FORWARDED = { forwardMessages: list(), conversationArr: list() };

export async function forwardMessages({
  work,
  values,
}: ActionRequest<ChatMessage, ValuesOf<typeof FORWARDED>>): Promise<{ count: number }> {
  const ids = valuesIn(values.forwardMessages, '_id', MOST_FORWARDED).map(Number);
  // Sorted, so that two requests take their locks in the same order.
  const names = valuesIn(values.conversationArr, 'message_room', MOST_FORWARD_TARGETS).sort();
  if (!ids.every(Number.isSafeInteger)) throw notFound();
  const originals: ChatMessage[] = [];
  for (const id of ids.sort((a, b) => a - b))
    originals.push((await findReadable(work.server.collection(chatMessage.path)!, id, work)) as ChatMessage);
  if (originals.some((one) => one.is_deleted)) throw notFound();
  for (const name of names)
    for (const original of originals) {
      const room = await holdRoom(work, name);
      await checkMayWrite(work, room);
      const { message_text, plain_text, message_type, file_title } = original;
      const copy = await work.records.insert(chatMessage, {
        ...placeIn(room),
        ...(kindOf(original) !== 'TEXT' && (await copyOfFile(work, original, room))),
        message_text,
        plain_text,
        message_type,
        file_title,
        // Whoever forwards into a conversation hasn't looked into it.
        seen_message_id: 0,
        is_forwarded: true,
      });
      await afterMessage(copy, work);
    }
  return { count: names.length * originals.length };
}
