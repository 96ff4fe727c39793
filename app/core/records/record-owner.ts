interface Reader {
  readonly profileId: number;
  readonly enterpriseId: number;
  readonly role: string;
}

/** Anyone who made a record may edit it, and so may the platform and the enterprise's administrators. */
export function isEditable(record: object | undefined, reader: Reader): boolean {
  const author = (record as { created_by?: { _id?: number } | number } | undefined)?.created_by;
  const authorId = typeof author === 'object' ? author?._id : author;
  return Number(authorId) === reader.profileId || reader.enterpriseId === 0 || reader.role === 'ENTERPRISE_ADMIN';
}

/** The first letter of a name's second word, if it has one. */
export const secondInitial = (name: string): string => (name.trim().split(/[\s,]+/)[1] ?? '').charAt(0).toUpperCase();
