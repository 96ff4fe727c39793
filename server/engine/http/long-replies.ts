import { Readable } from 'node:stream';
import { inTurn, portionOf } from '../threads/portions.ts';

const PORTION_MS = 10;
const [FIRST, NEXT, LAST] = ['[', ',', ']'].map((mark) => Buffer.from(mark)) as [Buffer, Buffer, Buffer];

/** As bytes, row by row: to join and encode long texts takes longer than to write them. */
export async function* listText(rows: readonly unknown[], shown = (row: unknown) => row): AsyncGenerator<Buffer> {
  let i = 0;
  const portion = () => {
    const written: Buffer[] = [];
    const end = performance.now() + PORTION_MS;
    do written.push(i ? NEXT : FIRST, Buffer.from(JSON.stringify(shown(rows[i])) ?? 'null'));
    while (++i < rows.length && performance.now() < end);
    return Buffer.concat(written);
  };
  while (i < rows.length) yield await inTurn(portion);
  yield LAST;
}

async function* replyText(reply: { readonly rows: readonly unknown[] }): AsyncGenerator<Buffer> {
  const { rows, ...others } = reply;
  yield Buffer.from('{"rows":');
  yield* listText(rows);
  const rest = JSON.stringify(others).slice(1);
  yield Buffer.from(rest === '}' ? rest : `,${rest}`);
}

const isLong = (rows: unknown): rows is unknown[] => Array.isArray(rows) && rows.length > portionOf(rows);

/** The JSON of a long list as a stream: written in one go, it would keep all others waiting. */
export function longReply(reply: object): Readable | undefined {
  if (isLong(reply)) return Readable.from(listText(reply));
  return 'rows' in reply && isLong(reply.rows) ? Readable.from(replyText({ ...reply, rows: reply.rows })) : undefined;
}
