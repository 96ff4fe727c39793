import { faultsIn, MISSING, NOT_VALID, NOT_WHOLE, type Ruled } from '../../../domain/records/rules.ts';
import { appText } from '../http/app-texts.ts';
import { missing, notValid, notWhole, Refusal } from '../http/refusal.ts';
import type { Work } from '../work.ts';

/** Refuses a record or a line, as it would be stored, that breaks the rules of its declaration. */
export async function checkRecord(ruled: Ruled, record: object, work: Work, before?: object): Promise<void> {
  const [fault] = faultsIn(ruled, record, work.now, before);
  if (!fault) return;
  if (fault.text === MISSING && fault.field) throw missing(fault.field);
  if (fault.text === NOT_VALID && fault.field) throw notValid(fault.field);
  if (fault.text === NOT_WHOLE && fault.field) throw notWhole(fault.field);
  const sentence = await appText(fault, work.server.settings.clientFolder);
  // Callers know some rules by the code of their text.
  const [, code] = /^VALIDATION_MESSAGES\.(\d+)$/.exec(fault.text) ?? [];
  throw new Refusal(400, sentence ?? `Not a valid value: ${fault.field ?? 'the record'}`, { ...fault, code });
}
