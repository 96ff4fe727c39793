import { Readable } from 'node:stream';
import { workFor } from '../current-sender.ts';
import { inTurn, PORTION } from '../threads/portions.ts';

async function* listText(rows: readonly unknown[], sender: string): AsyncGenerator<string> {
  for (let i = 0; i < rows.length; i += PORTION)
    yield await workFor(sender, () =>
      inTurn(() => (i ? ',' : '[') + JSON.stringify(rows.slice(i, i + PORTION)).slice(1, -1)),
    );
  yield ']';
}

async function* replyText(reply: { readonly rows: readonly unknown[] }, sender: string): AsyncGenerator<string> {
  const { rows, ...others } = reply;
  yield '{"rows":';
  yield* listText(rows, sender);
  const rest = JSON.stringify(others).slice(1);
  yield rest === '}' ? rest : `,${rest}`;
}

const isLong = (rows: unknown): rows is unknown[] => Array.isArray(rows) && rows.length > PORTION;

/** The JSON of a long list as a stream: written in one go, it would keep all others waiting. */
export function longReply(reply: object, sender: string): Readable | undefined {
  if (isLong(reply)) return Readable.from(listText(reply, sender));
  return 'rows' in reply && isLong(reply.rows)
    ? Readable.from(replyText({ ...reply, rows: reply.rows }, sender))
    : undefined;
}
