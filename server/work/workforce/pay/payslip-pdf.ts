/*
 * Makes the PDF of a payslip in a worker thread, after looking up the names that it needs in the
 * chosen language.
 */
import type { Payslip } from '../../../../domain/work/workforce/pay/payslip.ts';
import { isLookup, lookupNames } from '../../../engine/records/lookup-names.ts';
import { LimitedThreads } from '../../../engine/threads/limited-threads.ts';
import type { Work } from '../../../engine/work.ts';
import type { PayslipTask } from './payslip-worker.ts';

/** On payday everybody asks for theirs, and each takes a moment. */
const threads = new LimitedThreads<PayslipTask, Uint8Array>(new URL('./payslip-worker.ts', import.meta.url), {
  threads: 2,
  longestMs: 10_000,
  memoryMb: 160,
});

export async function payslipPdf(slip: Payslip, language: string, work: Work): Promise<Buffer> {
  const lookups = [slip.business_entity_name, ...Object.values(slip.figures)].filter(isLookup);
  const nameOf = await lookupNames(lookups, slip.enterprise, language, work);
  // Names are resolved here and passed as a plain object by id, because a function such as nameOf
  // can't be sent to a thread.
  const names = Object.fromEntries(lookups.map((code) => [code.lookup_id, nameOf(code)]));
  return Buffer.from(await threads.run({ slip, language, names }));
}
