import { CHAT_EVENT, type ReadReceipt } from '../../../domain/messaging/chat/chat-changes.ts';
import { chatMessage, type ChatMessage } from '../../../domain/messaging/chat/chat-message.ts';
import { targetOf } from '../../../domain/messaging/chat/chat-rooms.ts';
import type { StoredConversation } from '../../../domain/messaging/chat/conversation.ts';
import { number, text, type ValuesOf } from '../../../domain/records/fields.ts';
import { notAllowed, notFound, Refusal } from '../../engine/http/refusal.ts';
import { oncePer } from '../../engine/once-per.ts';
import { isObject } from '../../engine/records/clean-body.ts';
import type { ActionRequest } from '../../engine/records/collection.ts';
import type { Server } from '../../engine/server.ts';
import type { Caller } from '../../engine/session/caller.ts';
import { SharedRuns } from '../../engine/shared-runs.ts';
import { socketEvent } from '../../engine/sockets/socket-event.ts';
import type { Work } from '../../engine/work.ts';
import { announceTo } from './announcements.ts';
import { enterRoom, groupRoomOf, lockRoom, mayChat, type Room } from './chat-access.ts';
import { deliveredUpTo, movePositions, readUpTo, unreadIn, type Position } from './read-positions.ts';

/** A message to a large group reaches all its members within a moment: their receipts are stored together. */
const GATHER_MS = 2000;

/** What a person has received and read in a room since it was last stored; 0 for nothing. */
interface Reached {
  readonly caller: Caller;
  readonly delivered: number;
  readonly read: number;
  readonly at: Date;
}

type Receipts = ReadonlyMap<number, ReadReceipt>;

/** The room, and those whom it lets in. */
async function enterTogether(work: Work, name: string, callers: readonly Caller[]) {
  const inside = new Set<number>();
  let room: Room | undefined;
  const groupId = targetOf(name, 0)?.groupId;
  if (groupId === undefined)
    for (const caller of callers)
      try {
        room = await enterRoom({ ...work, caller }, name);
        inside.add(caller.profileId);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
      }
  else {
    const ids = callers.map(({ profileId }) => profileId);
    const found = await groupRoomOf(work, groupId, ids);
    room = found?.room;
    for (const caller of callers)
      if (found?.members.has(caller.profileId) && (await mayChat({ ...work, caller }))) inside.add(caller.profileId);
  }
  return { room, inside };
}

function moveTo({ delivered, read, at }: Reached, messages: ReadonlyMap<number, ChatMessage>) {
  const [received, seen] = [messages.get(delivered), messages.get(read)];
  return (position: Position): Partial<Position> | undefined => {
    const first = received && deliveredUpTo(position, received, at);
    const then = seen && readUpTo({ ...position, ...first }, seen, at);
    return first || then ? { ...first, ...then } : undefined;
  };
}

/** Moves positions forwards, never back. In a group only people's own devices are told. */
async function store(work: Work, name: string, reached: ReadonlyMap<number, Reached>): Promise<Receipts> {
  await lockRoom(work, name);
  const people = [...reached.values()];
  const callers = people.map(({ caller }) => caller);
  const { room, inside } = await enterTogether(work, name, callers);
  if (room?._id === undefined || (await work.server.isInactive(room.enterprise.enterprise_id))) return new Map();
  const ids = [...new Set(people.flatMap(({ delivered, read }) => [delivered, read]))];
  const found = await work.records.find(chatMessage, { path: '_id', is: ids });
  const messages = new Map(found.filter((one) => one.message_room === name).map((one) => [one._id, one]));
  const known = [...reached].filter(
    ([id, { delivered, read }]) => inside.has(id) && (messages.has(delivered) || messages.has(read)),
  );
  const moves = new Map(known.map(([id, one]) => [id, moveTo(one, messages)]));
  const receipts = new Map<number, ReadReceipt>();
  for (const [me, { position, moved }] of await movePositions(work, room, moves)) {
    const receipt: ReadReceipt = {
      status: reached.get(me)!.read ? 'MESSAGE_READ' : 'DELIVERED',
      conversation_id: (room as StoredConversation)._id,
      message_room: name,
      user_profile_id: me,
      last_message_id: position.last_delivered_message_id,
      last_read_message_id: position.last_read_message_id,
    };
    const own = { ...receipt, conversation_summary: unreadIn(room, position) };
    receipts.set(me, own);
    if (moved && receipt.status === 'MESSAGE_READ') announceTo(work, [me], own);
    if (moved && room.group_id === undefined)
      announceTo(work, [room.user1_id === me ? room.user2_id! : room.user1_id!], receipt);
  }
  return receipts;
}

/** The receipts of each room that are not stored yet. */
class ReceiptQueue {
  readonly #server: Server;
  readonly #rooms = new Map<string, Map<number, Reached>>();
  readonly #timers = new Map<string, ReturnType<typeof setTimeout>>();
  readonly #runs = new SharedRuns<Receipts>();

  constructor(server: Server) {
    this.#server = server;
    server.beforeClose(async () => {
      for (const timer of this.#timers.values()) clearTimeout(timer);
      for (const name of this.#rooms.keys()) await this.#store(name);
    });
  }

  async note(caller: Caller, status: ReadReceipt['status'], sent: Record<string, unknown>): Promise<Receipts> {
    const { message_room: name, last_message_id } = sent;
    const target = targetOf(name, caller.profileId);
    const id = Number(last_message_id);
    if (!target || !Number.isSafeInteger(id)) throw notFound();
    const room = this.#rooms.get(name as string) ?? new Map<number, Reached>();
    this.#rooms.set(name as string, room);
    const before = room.get(caller.profileId);
    room.set(caller.profileId, {
      caller,
      delivered: Math.max(before?.delivered ?? 0, status === 'DELIVERED' ? id : 0),
      read: Math.max(before?.read ?? 0, status === 'DELIVERED' ? 0 : id),
      at: new Date(),
    });
    if (status === 'DELIVERED' && target.groupId !== undefined) return this.#storeSoon(name as string);
    return this.#store(name as string);
  }

  #storeSoon(name: string): Receipts {
    const run = () => {
      this.#timers.delete(name);
      this.#store(name).catch((error: unknown) => this.#server.log('chat receipts', error));
    };
    if (!this.#timers.has(name)) this.#timers.set(name, setTimeout(run, GATHER_MS));
    return new Map();
  }

  #store(name: string): Promise<Receipts> {
    return this.#runs.run(name, async () => {
      const reached = this.#rooms.get(name);
      this.#rooms.delete(name);
      if (!reached) return new Map();
      return this.#server.write(this.#server.itself, (work) => store(work, name, reached));
    });
  }
}

const receiptsOf = oncePer((server: Server) => new ReceiptQueue(server));

export const READ = { message_room: text(), last_message_id: number() };

export async function noteRead({
  work,
  values,
}: ActionRequest<StoredConversation, ValuesOf<typeof READ>>): Promise<ReadReceipt> {
  if (!(await mayChat(work))) throw notAllowed();
  const receipts = await receiptsOf(work.server).note(work.caller, 'MESSAGE_READ', values);
  const own = receipts.get(work.caller.profileId);
  if (!own) throw notFound();
  return own;
}

export default socketEvent(CHAT_EVENT, async (payload, caller, _connection, server) => {
  const receipt = isObject(payload) ? payload['msg'] : undefined;
  if (!isObject(receipt)) return;
  const { status } = receipt;
  if (status !== 'DELIVERED' && status !== 'MESSAGE_READ') return;
  try {
    await receiptsOf(server).note(caller, status, receipt);
  } catch (error) {
    if (!(error instanceof Refusal)) throw error;
  }
});
