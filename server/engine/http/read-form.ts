import type { MultipartFile, MultipartValue } from '@fastify/multipart';
import type { FastifyRequest } from 'fastify';
import type { UploadedFile } from '../records/collection.ts';
import { badRequest, Refusal } from './refusal.ts';

const LARGEST_FORM = 256 * 1024 * 1024;

export interface Form {
  /** The record, or the plain fields when no part carries one. */
  readonly body: Record<string, unknown>;
  readonly files: readonly UploadedFile[];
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

/**
 * Reads a multipart form. The part whose name ends in "Data" is the record as JSON text; where several do, all of them
 * stand under their names. Files keep their order, and one without contents counts as none.
 */
export async function readForm(request: FastifyRequest): Promise<Form> {
  const fields: Record<string, unknown> = {};
  const records: [part: string, record: unknown][] = [];
  const files: UploadedFile[] = [];
  const positions = new Map<string, number>();
  let size = 0;
  for await (const part of partsOf(request)) {
    const position = positions.get(part.fieldname) ?? 0;
    positions.set(part.fieldname, position + 1);
    if (part.type === 'file') {
      const data = await part.toBuffer();
      size += data.length;
      if (size > LARGEST_FORM) throw new Refusal(413, 'The files are too large');
      files.push({ part: part.fieldname, name: part.filename, data, position });
    } else if (part.fieldname.endsWith('Data')) {
      records.push([part.fieldname, parse(String(part.value), part.fieldname)]);
    } else if (Object.hasOwn(Object.prototype, part.fieldname)) {
      throw badRequest('Not a field');
    } else fields[part.fieldname] = part.value;
  }
  const [only, ...others] = records;
  const body = only && !others.length ? only[1] : { ...fields, ...(only && { records }) };
  if (body === null || typeof body !== 'object' || Array.isArray(body)) throw badRequest('The record is no object');
  return { body: body as Record<string, unknown>, files };
}
