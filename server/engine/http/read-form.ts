import type { MultipartFile } from '@fastify/multipart';
import type { FastifyRequest } from 'fastify';
import { workFor } from '../current-sender.ts';
import type { IncomingFiles } from '../files/incoming-files.ts';
import { LONGEST_LOOK_MS, refuseUnshowable } from '../files/showable-pictures.ts';
import type { UploadedFile } from '../records/collection.ts';
import { senderOf } from '../session/caller.ts';
import { parseJson } from './parse-json.ts';
import { readContent, TooMuch } from './read-content.ts';
import { badRequest, Refusal } from './refusal.ts';
import type { Sender } from './sender.ts';

/** A text or a file of a form, under the name of its part. */
export interface FormPart {
  readonly name: string;
  readonly content: string | UploadedFile;
}

export interface Form {
  /** The record, or the plain fields when no part carries one. */
  readonly body: Record<string, unknown>;
  readonly files: readonly UploadedFile[];
  /** Everything in the order in which it came. */
  readonly parts: readonly FormPart[];
}

const LARGEST_FILE = 32 * 1024 * 1024;
const MOST_PARTS = 2000;
/** Texts come as streams too, so that a limit can hold for all of them together. */
async function* partsOf(request: FastifyRequest): AsyncGenerator<MultipartFile> {
  const limits = { fileSize: LARGEST_FILE, files: MOST_PARTS };
  try {
    yield* request.parts({ limits, isPartAFile: () => true }) as AsyncIterable<MultipartFile>;
  } catch (error) {
    // The parser's own errors name no status where the form itself is broken.
    throw (error as { statusCode?: number }).statusCode ? error : badRequest('The form is broken');
  }
}

/** Anything wrong with the stream is the sender's doing, unlike a failure of the disk that it is written to. */
async function* contentOf({ file }: MultipartFile): AsyncGenerator<Buffer> {
  try {
    yield* file as AsyncIterable<Buffer>;
  } catch {
    throw badRequest('The upload was cut off');
  }
  if (file.truncated) throw new Refusal(413, 'The file is too large');
}

const isText = ({ filename, mimetype }: MultipartFile) =>
  (filename as string | undefined) === undefined && mimetype !== 'application/octet-stream';

async function readParts(request: FastifyRequest, sender: Sender, incoming: IncomingFiles): Promise<FormPart[]> {
  const { limits } = sender;
  const parts: FormPart[] = [];
  const positions = new Map<string, number>();
  const time = { ms: LONGEST_LOOK_MS };
  const left = { text: limits.text, files: limits.files, upload: limits.upload };
  const count = (kind: 'text' | 'upload') => (bytes: number) => {
    if ((left[kind] -= bytes) < 0) throw new TooMuch();
    sender.count(kind, bytes);
  };
  async function* counted(content: AsyncIterable<Buffer>) {
    for await (const chunk of content) {
      count('upload')(chunk.length);
      yield chunk;
    }
  }
  for await (const part of partsOf(request)) {
    const name = part.fieldname;
    if (Object.hasOwn(Object.prototype, name)) throw badRequest('Not a field');
    const position = positions.get(name) ?? 0;
    positions.set(name, position + 1);
    if (isText(part)) {
      const content = await readContent(contentOf(part), left.text, count('text'));
      parts.push({ name, content: content.toString('utf8') });
      continue;
    }
    const received = await incoming.receive(counted(contentOf(part)));
    await workFor(senderOf(sender.caller), () => refuseUnshowable(received, time));
    if (received.size && --left.files < 0) throw new TooMuch();
    parts.push({ name, content: { part: name, name: part.filename, position, ...received } });
  }
  return parts;
}

/** Reads a multipart form. The one part whose name ends in "Data" is the record as JSON text. */
export async function readForm(request: FastifyRequest, sender: Sender, incoming: IncomingFiles): Promise<Form> {
  const parts = await readParts(request, sender, incoming).catch((error: unknown) => {
    // The rest is read to nowhere: a client that is cut off while sending never gets the error.
    request.raw.resume();
    throw error instanceof TooMuch ? new Refusal(413, 'The form is too large') : error;
  });
  const files = parts.map(({ content }) => content).filter((content) => typeof content !== 'string');
  const texts = parts.filter((part): part is FormPart & { content: string } => typeof part.content === 'string');
  const [record, ...others] = texts.filter(({ name }) => name.endsWith('Data'));
  const body =
    record && !others.length
      ? parseJson(Buffer.from(record.content), sender.limits.values, record.name)
      : Object.fromEntries(texts.map(({ name, content }) => [name, content]));
  if (body === null || typeof body !== 'object' || Array.isArray(body)) throw badRequest('The record is no object');
  return { body: body as Record<string, unknown>, files, parts };
}
