import { listedName } from '../../domain/records/person.ts';
import { randomBytes } from 'node:crypto';
import { attachment, LONGEST_FILE_NAME, type Attachment } from '../../domain/media/attachment.ts';
import { refuseOddNames } from '../engine/http/odd-names.ts';
import { parseJson } from '../engine/http/parse-json.ts';
import type { FormPart } from '../engine/http/read-form.ts';
import { badRequest, notFound, taken } from '../engine/http/refusal.ts';
import { FileReply, route } from '../engine/http/route.ts';
import { isObject } from '../engine/records/clean-body.ts';
import { collection, type UploadedFile } from '../engine/records/collection.ts';
import type { Condition } from '../engine/records/conditions.ts';
import { readListRequest } from '../engine/records/list-request.ts';
import { enterpriseOf } from '../engine/records/read-records.ts';
import { enterpriseIdOf } from '../engine/records/records.ts';
import { removeRecord } from '../engine/records/write-records.ts';
import type { Work } from '../engine/work.ts';
import { editableHost, readableHost, type Host, type HostName } from './host-records.ts';

const FOLDER = 'attachments';
/** Of one entry: a form can have many. */
const MOST_VALUES = 200;

const hangingOn = ({ enterpriseId, object_type, object_id }: Host): Condition => ({
  all: [
    { path: 'enterprise.enterprise_id', is: enterpriseId },
    { path: 'object_id', is: object_id },
    { path: 'object_type', is: object_type },
  ],
});
const hostNameOf = (from: { readonly object_type?: unknown; readonly object_id?: unknown }): HostName => ({
  object_type: String(from.object_type),
  object_id: Number(from.object_id),
});

const attachments = collection(attachment, {
  // No page of their own gives a right to see them all: whoever sees a record sees its files.
  access: {
    write: 'nobody',
    remove: async ({ work, record: file }) => !!(await editableHost(file!, work)),
  },
  reads: {
    list: {
      openTo: 'guests',
      async run({ work, query }) {
        const condition = hangingOn(await readableHost(hostNameOf(query), work));
        const { page, limit, sort } = readListRequest(query);
        const rows = await work.records.find(attachment, condition, { sort, limit, skip: (page - 1) * (limit ?? 0) });
        const { total } = await work.records.count(attachment, condition);
        const pages = Math.max(1, limit ? Math.ceil(total / limit) : 1);
        return { rows, totalCount: total, pages, totalpages: pages };
      },
    },
  },
  beforeRemove: ({ record: file, work }) => dropFile(file, work),
  async otherRemoved({ record, core: { page }, work }) {
    if (!page) return;
    const host = { object_type: page, object_id: record._id, enterpriseId: enterpriseIdOf(record) };
    for (const file of await work.records.removeAll(attachment, hangingOn(host))) dropFile(file, work);
  },
});

const dropFile = ({ file_path }: Attachment, work: Work): void =>
  work.afterCommit(() => work.server.privateFiles.remove(file_path));

const keyOf = (values: Partial<Attachment>) => `attachments of ${JSON.stringify(hostNameOf(values))}`;

/** A stored file comes with its id; a new one with its contents. */
interface Entry {
  readonly values: Partial<Attachment>;
  readonly file?: UploadedFile;
}

/** Each entry follows the file that belongs to it. */
function entriesOf(parts: readonly FormPart[]): Entry[] {
  const entries: Entry[] = [];
  let file: UploadedFile | undefined;
  for (const { name, content } of parts) {
    if (name === 'fileObj') file = typeof content === 'string' ? undefined : content;
    if (name !== 'fileData') continue;
    const values = parseJson(Buffer.from(String(content)), MOST_VALUES, name);
    if (!isObject(values)) throw badRequest('The entry is no object');
    refuseOddNames(values);
    entries.push({ values, file });
    file = undefined;
  }
  return entries;
}

interface Added {
  readonly file: UploadedFile;
  readonly record: Partial<Attachment> & Pick<Attachment, 'file_path'>;
}

/** Checks the new files of a list, and makes their records. A form can have many, so each host is read once. */
async function addedBy(entries: readonly Entry[], work: Work): Promise<Added[]> {
  const hosts = new Map<string, { readonly host: Host; readonly names: Set<string> }>();
  const { f_name, l_name, user_profile_id } = work.caller.person;
  const added: Added[] = [];
  for (const { values, file } of entries) {
    const key = keyOf(values);
    if (!hosts.has(key)) {
      const host = await editableHost(hostNameOf(values), work);
      const names = await work.records.findValues<[string]>(attachment, hangingOn(host), ['file_name']);
      hosts.set(key, { host, names: new Set(names.flat()) });
    }
    const { host, names } = hosts.get(key)!;
    const { file_name } = values;
    if (!file) throw badRequest('An entry without its file');
    if (typeof file_name !== 'string' || !file_name.trim() || file_name.length > LONGEST_FILE_NAME)
      throw badRequest('Not a file name');
    if (names.has(file_name)) throw taken('file_name');
    names.add(file_name);
    const record = {
      object_type: host.object_type,
      object_id: host.object_id,
      enterprise: await enterpriseOf(work, host.enterpriseId),
      file_path: `${FOLDER}/${randomBytes(16).toString('hex')}`,
      file_name,
      last_uploaded_date: work.now.toISOString(),
      f_name,
      l_name,
      user_name: listedName({ f_name, l_name }),
      user_profile_id,
    };
    added.push({ file, record });
  }
  return added;
}

async function attach(entries: readonly Entry[], work: Work): Promise<Attachment[]> {
  const added = await addedBy(entries, work);
  const { privateFiles } = work.server;
  for (const { record } of added) work.afterRefusal(() => privateFiles.remove(record.file_path));
  const written = added.map(({ file, record }) => privateFiles.write(record.file_path, file));
  // None is written any more once they are removed.
  await Promise.allSettled(written);
  await Promise.all(written);
  const ids = await work.records.nextIds(added.length);
  return work.records.insertAll(
    attachment,
    added.map(({ record }, i) => ({ ...record, _id: ids[i]! })),
  );
}

const idsIn = (text: string): number[] => {
  const ids = text.split(',').filter(Boolean).map(Number);
  if (!ids.every(Number.isSafeInteger)) throw badRequest('Not the ids of attachments');
  return ids;
};

export default [
  attachments,
  /** A record's whole list: what is stored already stays as it is. */
  route('POST', `api/v1/${attachment.path}`, {
    async handle(work, { parts = [] }) {
      const entries = entriesOf(parts).filter(({ values }) => values._id === undefined);
      // The locks serialise concurrent uploads with the same name. Always in one order, or two could wait for each other.
      for (const host of [...new Set(entries.map(({ values }) => keyOf(values)))].sort())
        await work.tx.query('select pg_advisory_xact_lock(hashtext($1))', [host]);
      const removed = parts.find(({ name }) => name === 'deletedAttachments')?.content;
      // First, so that a file can take the place of one with its name. Someone else may have removed it before.
      for (const id of typeof removed === 'string' ? idsIn(removed) : [])
        if (await work.records.get(attachment, id)) await removeRecord(attachments, id, work);
      return attach(entries, work);
    },
  }),
  route('GET', `static/${FOLDER}/:name`, {
    async handle(work, { params }) {
      const path = `${FOLDER}/${params['name']}`;
      const found = await work.records.first(attachment, { path: 'file_path', is: path });
      if (!found) throw notFound();
      await readableHost(found, work);
      const data = await work.server.privateFiles.stream(found.file_path);
      if (!data) throw notFound();
      return new FileReply(data, 'application/octet-stream', found.file_name);
    },
  }),
];
