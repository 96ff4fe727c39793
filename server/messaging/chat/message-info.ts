import { chatMessage, isFrom, type ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import type { MessageReader, MessageStatusReply } from '../../../domain/messaging/chat/conversation.ts';
import { readPosition, timeOf, type ReadPosition } from '../../../domain/messaging/chat/read-position.ts';
import { notAllowed, notFound } from '../../engine/http/refusal.ts';
import { route } from '../../engine/http/route.ts';
import type { ActionRequest } from '../../engine/records/collection.ts';
import { readListRequest } from '../../engine/records/list-request.ts';
import { findReadable } from '../../engine/records/read-records.ts';
import type { Work } from '../../engine/work.ts';
import { inRoom } from './chat-access.ts';
import { participantsById } from './participants.ts';

/** Who has read a message, its sender included, and who else has received it. Only the sender may ask. */
async function reach(work: Work, message: ChatMessage): Promise<Record<'read' | 'delivered', ReadPosition[]>> {
  if (!isFrom(message, work.caller.profileId)) throw notAllowed();
  const positions = await work.records.find(readPosition, inRoom(message));
  return {
    read: positions.filter((one) => one.last_read_message_id >= message._id),
    delivered: positions.filter(
      (one) => one.last_delivered_message_id >= message._id && !isFrom(message, one.user_profile_id),
    ),
  };
}

export async function readersOf({ work, record, query }: ActionRequest<ChatMessage>) {
  if (!record) throw notFound();
  const { page, limit = 10 } = readListRequest(query);
  const positions = (await reach(work, record))[query['displayStatus'] === 'Read' ? 'read' : 'delivered'];
  const shown = positions.slice((page - 1) * limit, page * limit);
  const people = await participantsById(
    work,
    shown.map((one) => one.user_profile_id),
  );
  const rows = shown.flatMap((one): MessageReader[] => {
    const person = people.get(one.user_profile_id);
    const times = { read_at: timeOf(one.reads, record._id), delivered_at: timeOf(one.deliveries, record._id) };
    return person ? [{ user_profile_id: person, ...times }] : [];
  });
  return { messageInfo: { totalCount: positions.length, rows } };
}

export default route('GET', 'api/v1/message/:id', {
  async handle(work, { params }): Promise<MessageStatusReply> {
    const id = Number(params['id']);
    if (!Number.isSafeInteger(id)) throw notFound();
    const message = (await findReadable(work.server.collection(chatMessage.path)!, id, work)) as ChatMessage;
    const { read, delivered } = await reach(work, message);
    if (read.length > 1) return { _id: id, message_status: 'READ', displayStatus: 'Read' };
    return { _id: id, message_status: delivered.length ? 'DELIVERED' : 'UNREAD', displayStatus: 'Delivered' };
  },
});
