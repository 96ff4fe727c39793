/*
 * Gathers from a form's current values what is sent. A field that passes `isSent` adds the object
 * its `send` function gives, or a copy of its value at its own path, with null for a missing one.
 * A file field of a core stays out of the body; `changedFiles` turns it into parts and removals.
 * What the form's members send themselves is merged in last.
 */
import { valueAt } from '../../../domain/records/paths.ts';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { FormField, Values } from './form-field.ts';
import { type FormStore, withValue } from './form-store.ts';
import { isField, type Layout } from './layout.ts';
import { merged } from './merged.ts';
import { type ChangedFiles, changedFiles, fileSpecOf } from './record-files.ts';

/** What the person can change is sent, and what is derived from that; what the page only shows is not. */
function isSent(form: FormStore, { name, control, send, when, locked, derive }: FormField): boolean {
  if (form.isSettled(name)) return false;
  if (typeof send === 'boolean') return send;
  // Without a `when`, the field counts as shown. A `send` function lets even a `$` name through.
  if (!(form.follow(when) ?? true) || (!send && name.startsWith('$'))) return false;
  return !!derive || (control !== 'shown' && !form.follow(locked));
}

/** The body and the files that a form sends, as a copy. */
export function bodyOf(
  form: FormStore,
  layout: Layout,
  core?: AnyCore,
): { body: Values; files?: ChangedFiles['parts'] } {
  const fields = layout.filter(isField).filter((field) => isSent(form, field));
  let body: Values = {};
  for (const { name, send } of fields) {
    if (typeof send === 'function') body = merged(body, { ...form.follow(send) });
    else if (!core || !fileSpecOf(core, name))
      body = withValue(body, name, structuredClone(valueAt(form.values(), name)) ?? null);
  }
  for (const member of form.members()) body = merged(body, { ...member.sent?.() });
  if (!core) return { body };
  const { parts, removed } = changedFiles(
    core,
    fields.map(({ name }) => name),
    form.values(),
    form.place().record,
  );
  return { body: { ...body, ...(removed.length && { removed_files: removed }) }, files: parts };
}
