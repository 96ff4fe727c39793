import { Readable } from 'node:stream';
import { inTurn, PORTION } from '../threads/portions.ts';

async function* listText(rows: readonly unknown[]): AsyncGenerator<string> {
  for (let i = 0; i < rows.length; i += PORTION)
    yield await inTurn(() => (i ? ',' : '[') + JSON.stringify(rows.slice(i, i + PORTION)).slice(1, -1));
  yield ']';
}

async function* replyText(reply: { readonly rows: readonly unknown[] }): AsyncGenerator<string> {
  const { rows, ...others } = reply;
  yield '{"rows":';
  yield* listText(rows);
  const rest = JSON.stringify(others).slice(1);
  yield rest === '}' ? rest : `,${rest}`;
}

const isLong = (rows: unknown): rows is unknown[] => Array.isArray(rows) && rows.length > PORTION;

/** The JSON of a long list as a stream: written in one go, it would keep all others waiting. */
export function longReply(reply: object): Readable | undefined {
  if (isLong(reply)) return Readable.from(listText(reply));
  return 'rows' in reply && isLong(reply.rows) ? Readable.from(replyText({ ...reply, rows: reply.rows })) : undefined;
}
