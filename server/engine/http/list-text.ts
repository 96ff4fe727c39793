import { Readable } from 'node:stream';
import { setImmediate as nextTurn } from 'node:timers/promises';

const PIECE_MS = 10;
const [FIRST, NEXT, LAST] = ['[', ',', ']'].map((mark) => Buffer.from(mark)) as [Buffer, Buffer, Buffer];

/** As bytes, row by row: to join and encode long texts takes longer than to write them. */
export async function* listText(rows: readonly unknown[], shown = (row: unknown) => row): AsyncGenerator<Buffer> {
  let i = 0;
  if (!rows.length) yield FIRST;
  while (i < rows.length) {
    const written: Buffer[] = [];
    const end = performance.now() + PIECE_MS;
    do written.push(i ? NEXT : FIRST, Buffer.from(JSON.stringify(shown(rows[i])) ?? 'null'));
    while (++i < rows.length && performance.now() < end);
    yield Buffer.concat(written);
    await nextTurn();
  }
  yield LAST;
}

async function* replyText(reply: { readonly rows: readonly unknown[] }): AsyncGenerator<Buffer> {
  const { rows, ...others } = reply;
  yield Buffer.from('{"rows":');
  yield* listText(rows);
  const rest = JSON.stringify(others).slice(1);
  yield Buffer.from(rest === '}' ? rest : `,${rest}`);
}

/** The JSON of a list as a stream: a long one that is written in one go would keep all others waiting. */
export function listReply(reply: object): Readable | undefined {
  if (Array.isArray(reply)) return Readable.from(listText(reply));
  return 'rows' in reply && Array.isArray(reply.rows)
    ? Readable.from(replyText({ ...reply, rows: reply.rows }))
    : undefined;
}
