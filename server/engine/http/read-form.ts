import type { MultipartFile, MultipartValue } from '@fastify/multipart';
import type { FastifyRequest } from 'fastify';
import type { IncomingFiles } from '../files/incoming-files.ts';
import type { UploadedFile } from '../records/collection.ts';
import { badRequest, Refusal } from './refusal.ts';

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

const parse = (text: string, part: string): unknown => {
  try {
    return JSON.parse(text);
  } catch {
    throw badRequest(`Not valid JSON: ${part}`);
  }
};

/** The parser's own errors name no status where the form itself is broken. */
async function* partsOf(request: FastifyRequest): AsyncGenerator<MultipartFile | MultipartValue> {
  try {
    yield* request.parts() as AsyncIterable<MultipartFile | MultipartValue>;
  } catch (error) {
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

async function readParts(request: FastifyRequest, largest: number, incoming: IncomingFiles): Promise<FormPart[]> {
  const parts: FormPart[] = [];
  const positions = new Map<string, number>();
  let size = 0;
  for await (const part of partsOf(request)) {
    const name = part.fieldname;
    if (Object.hasOwn(Object.prototype, name)) throw badRequest('Not a field');
    const position = positions.get(name) ?? 0;
    positions.set(name, position + 1);
    const content =
      part.type === 'file'
        ? { part: name, name: part.filename, position, ...(await incoming.receive(contentOf(part))) }
        : String(part.value);
    size += typeof content === 'string' ? content.length : content.size;
    if (size > largest) throw new Refusal(413, 'The form is too large');
    parts.push({ name, content });
  }
  return parts;
}

/** Reads a multipart form. The one part whose name ends in "Data" is the record as JSON text. */
export async function readForm(request: FastifyRequest, largest: number, incoming: IncomingFiles): Promise<Form> {
  const parts = await readParts(request, largest, incoming);
  const files = parts.map(({ content }) => content).filter((content) => typeof content !== 'string');
  const texts = parts.filter((part): part is FormPart & { content: string } => typeof part.content === 'string');
  const records = texts.filter(({ name }) => name.endsWith('Data')).map(({ name, content }) => parse(content, name));
  const body =
    records.length === 1 ? records[0] : Object.fromEntries(texts.map(({ name, content }) => [name, content]));
  if (body === null || typeof body !== 'object' || Array.isArray(body)) throw badRequest('The record is no object');
  return { body: body as Record<string, unknown>, files, parts };
}
