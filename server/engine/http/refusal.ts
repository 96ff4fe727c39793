import { PLAIN_REFUSALS, type ServerError } from '../../../domain/records/list-reply.ts';
import {
  CHANGED_MEANWHILE,
  type Fault,
  MISSING,
  NOT_VALID,
  NOT_WHOLE,
  TAKEN,
  TOO_LONG,
  TOO_SHORT,
  WRONG_FILE,
} from '../../../domain/records/rules.ts';

/** A request that the server turns down, with what the app is told about it. */
export class Refusal extends Error {
  readonly body: ServerError;

  constructor(
    statusCode: number,
    message: string,
    more: Omit<ServerError, 'statusCode' | 'message'> = {},
    options?: ErrorOptions,
  ) {
    super(message, options);
    this.body = { statusCode, message, ...more };
  }
}

/** Without a `text`, the app quotes the message: give one wherever people can meet the refusal. */
export const badRequest = (message: string, options?: ErrorOptions & Partial<Fault>) =>
  new Refusal(400, message, { text: options?.text, values: options?.values }, options);
/** These are shown at the field. */
export const missing = (field: string) => new Refusal(400, `Missing: ${field}`, { text: MISSING, field });
export const notValid = (field: string) => new Refusal(400, `Not a valid value: ${field}`, { text: NOT_VALID, field });
export const notWhole = (field: string) => new Refusal(400, `Not a whole number: ${field}`, { text: NOT_WHOLE, field });
/** Where no field is given, `inside()` tells it. */
export const tooLong = (length: number, field?: string) =>
  new Refusal(400, `Longer than ${length} characters`, { text: TOO_LONG, values: { length }, field });
export const tooShort = (length: number) =>
  new Refusal(400, `Shorter than ${length} characters`, { text: TOO_SHORT, values: { length } });
export const wrongFile = (field: string) =>
  new Refusal(400, `Not a file of the right kind: ${field}`, { text: WRONG_FILE, field });
/** Tells where in a list or an object a refusal's field is, or that it is about that place as a whole. */
export const inside = <T>(place: string, work: Promise<T>): Promise<T> =>
  work.catch((error: unknown) => {
    if (!(error instanceof Refusal) || !error.body.text) throw error;
    const { statusCode, message, field, ...more } = error.body;
    throw new Refusal(statusCode, message, { ...more, field: field ? `${place}.${field}` : place }, { cause: error });
  });
/** The record of an action that needs one; the address may have named none. */
export function given<T>(record: T | undefined): T {
  if (!record) throw badRequest('Which record?');
  return record;
}
/** No session, or one that has ended. */
export const notSignedIn = (message = 'Sign in again') => new Refusal(401, message);
export const notAllowed = (message: string = PLAIN_REFUSALS.notAllowed, text?: string) =>
  new Refusal(403, message, { text });
export const notFound = (message: string = PLAIN_REFUSALS.notFound, text?: string) =>
  new Refusal(404, message, { text });
/** The record exists already. */
export const duplicate = (message: string = PLAIN_REFUSALS.duplicate, fault: Partial<Fault> = {}) =>
  new Refusal(409, message, fault);
/** Another record has this field's value already. */
export const taken = (field: string) => new Refusal(409, PLAIN_REFUSALS.duplicate, { text: TAKEN, field });
/** Somebody else has changed the record since the sender read it. */
export const changedMeanwhile = () =>
  new Refusal(409, 'The record was changed meanwhile', { code: 'CHANGED_MEANWHILE', text: CHANGED_MEANWHILE });
/** A rule of the area: the app shows its text for the code, with the value in its place. */
export const ruleBroken = (code: number, message: string, value?: string | number) =>
  new Refusal(409, value === undefined ? message : `${message} &&${value}&&`, { code: String(code) });
/** The record's state does not allow it, now or any more. */
export const notPossible = (message: string) => new Refusal(409, message, { code: 'NOT_POSSIBLE' });
/** Other records still depend on this one. */
export const inUse = (message: string = PLAIN_REFUSALS.inUse, text?: string) => new Refusal(412, message, { text });

export const inactive = () => notAllowed('The enterprise is not active', 'REFUSALS.ENTERPRISE_INACTIVE');

/** Too many pixels or strokes: the devices of all who see it would be busy with it. */
export const pictureTooLarge = () =>
  new Refusal(413, 'The picture is too large to be shown', { text: 'REFUSALS.PICTURE_TOO_LARGE' });

export const maybeSaved = (cause?: Error) =>
  new Refusal(504, 'The change may have been saved', { text: 'REFUSALS.MAYBE_SAVED' }, { cause });

/** Nothing in place of a refusal; any other failure stays one. */
export const unlessRefused = <T>(asked: Promise<T>): Promise<T | undefined> =>
  asked.catch((error: unknown) => (error instanceof Refusal ? undefined : Promise.reject(error)));
