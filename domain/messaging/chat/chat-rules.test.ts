import { expect, test } from 'vitest';
import { conversationAfter, messagesAfter } from './chat-changes.ts';
import type { ChatMessage } from './chat-message.ts';
import type { Conversation } from './conversation.ts';
import { groupRoom, groupSummaryRoom, personalRoom, targetOf } from './chat-rooms.ts';
import { folded, markupOf, piecesOf, plainText } from './message-text.ts';
import { timeOf, withMark, type Mark } from './read-position.ts';

test('both sides name a room alike, and only they can enter it', () => {
  expect([personalRoom(9, '10'), personalRoom(10, 9), personalRoom(99, 100)]).toEqual(['10,9', '10,9', '100,99']);
  expect([groupRoom(7), groupSummaryRoom(7)]).toEqual(['7,Group', '7,Group_Id']);
  expect([targetOf('10,9', 9), targetOf('7,Group', 9)]).toEqual([{ friendId: 10 }, { groupId: 7 }]);
  for (const room of ['10,11', '9,10', '9,9', '010,9', '07,Group', 9]) expect(targetOf(room, 9)).toBeUndefined();
});

test.each([
  ['<div><br></div><div><br></div><div>Hi</div><div><br></div>', 'Hi'],
  ['one<div>two</div><div><br></div><div>three</div>', 'one<br>two<br><br>three'],
  [
    '<span>Hi <strong class="boldfont" onclick="x()">@Maya</strong>&nbsp;</span>',
    'Hi <strong class="boldfont">@Maya</strong>',
  ],
  ['<img src=x onerror=alert(1)><a href="javascript:x">a</a> < b &amp;lt;', 'a &lt; b &amp;lt;'],
  ['<<img>script>', '&lt;script&gt;'],
])('%s is stored as %s', (sent, stored) => {
  expect(markupOf(piecesOf(sent))).toBe(stored);
  expect(markupOf(piecesOf(stored))).toBe(stored);
});

test('a long text is folded by what is visible', () => {
  const text = (length: number) => piecesOf(`<strong class="boldfont">@Maya</strong>${'&amp;'.repeat(length - 5)}`);
  expect(folded(text(300), 300)).toBeUndefined();
  expect(plainText(folded(text(301), 300)!)).toBe(`@Maya${'&'.repeat(294)}...`);
});

test('held messages take no repeat and no gap, and a deletion reaches the quotes', () => {
  const message = (_id: number, more = {}) =>
    ({ _id, message_number: _id, previousMessageId: _id - 1, plain_text: 'text', ...more }) as ChatMessage;
  const held = [message(1), message(2, { parent_message: message(1) })];
  const ids = (next: ChatMessage) => messagesAfter(held, next).map(({ _id }) => _id);
  expect([ids(message(2)), ids(message(3)), ids(message(4))]).toEqual([
    [1, 2],
    [1, 2, 3],
    [1, 2],
  ]);
  expect(messagesAfter(held, message(1, { is_deleted: true, plain_text: '' }))).toMatchObject([
    { is_deleted: true },
    { parent_message: { plain_text: '' } },
  ]);
});

test.each([
  ['all', { seen_message_id: 5 }, 0, 6],
  ['all, as far as an older app tells', {}, 0, 6],
  ['not the last one', { seen_message_id: 4 }, 1, 4],
])('whoever writes and has seen %s has so many unread', (_, more, unread_count, last_read_message_id) => {
  const one = {
    last_message_id: 5,
    last_read_message_id: 4,
    conversation_summary: { unread_count: 1, unread_tagcount: 0 },
  } as Conversation;
  const sent = {
    _id: 6,
    message_number: 6,
    previousMessageId: 5,
    created_by: { _id: 9 },
    message_type: {},
    conversation: {},
    ...more,
  } as ChatMessage;
  expect(conversationAfter(one, sent, 9)).toMatchObject({
    last_read_message_id,
    conversation_summary: { unread_count },
  });
});

test('a message was read at the first mark that reaches it, unless that mark is forgotten', () => {
  let marks: Mark[] = [];
  for (let id = 10; id <= 1500; id += 10) marks = withMark(marks, id, `at ${id}`);
  expect([5, 1491, 1500, 1501].map((id) => timeOf(marks, id))).toEqual([undefined, 'at 1500', 'at 1500', undefined]);
});
