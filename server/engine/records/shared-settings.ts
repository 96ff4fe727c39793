import { isDeepStrictEqual } from 'node:util';
import type { AnyCore } from '../../../domain/records/record-core.ts';
import type { EnterpriseRef } from '../../../domain/records/references.ts';
import { badRequest, notAllowed } from '../http/refusal.ts';
import type { Work } from '../work.ts';
import type { AnyCollection } from './collection.ts';

/** One enterprise's settings of a record that all share; what it has not set is as the record says. */
type Settings = { enterprise: EnterpriseRef } & Record<string, unknown>;
type SharedRecord = { enterprise: EnterpriseRef; enterprises?: Settings[] } & Record<string, unknown>;

const settingsOf = (record: SharedRecord, enterpriseId: number) =>
  record.enterprises?.find((entry) => entry.enterprise.enterprise_id === enterpriseId);

/** The record as one enterprise sees it; the reply names that enterprise's settings only. */
export function asSeenBy<T extends object>(core: AnyCore, stored: T, enterprise: EnterpriseRef): T {
  const record = stored as unknown as SharedRecord;
  const own = settingsOf(record, enterprise.enterprise_id);
  const fields = core.perEnterprise ?? [];
  const settings = Object.fromEntries(fields.map((field) => [field, own?.[field] ?? record[field]]));
  const seen = { ...settings, enterprise };
  return {
    ...record,
    ...settings,
    ...(own?.['updatedAt'] !== undefined && { updatedAt: own['updatedAt'], updated_by: own['updated_by'] }),
    enterprise: record.enterprise,
    enterpriseObj: seen,
    enterprises: seen,
  } as unknown as T;
}

/** The core with only the fields that each enterprise sets for itself. */
export const settingsCore = (core: AnyCore): AnyCore => ({
  ...core,
  fields: Object.fromEntries(Object.entries(core.fields ?? {}).filter(([path]) => core.perEnterprise?.includes(path))),
});

/** Members without a value are not stored, so they are no change. */
const asStored = (value: unknown): unknown => JSON.parse(JSON.stringify(value));

/** What a change by an enterprise other than the owner leads to: only its own settings, as far as the record lets it. */
export function changeSettings(
  collection: AnyCollection,
  stored: object,
  changes: Readonly<Record<string, unknown>>,
  enterprise: EnterpriseRef,
  { caller, now }: Work,
): object {
  const record = stored as SharedRecord;
  const before = settingsOf(record, enterprise.enterprise_id);
  const switches = record['non_zero_enterprise_settings'] as Record<string, boolean> | undefined;
  const settings: Record<string, unknown> = { ...before };
  for (const field of collection.core.perEnterprise ?? []) {
    const value = changes[field];
    if (value === undefined || isDeepStrictEqual(asStored(value), before?.[field] ?? record[field])) continue;
    const needed = (collection.settingSwitches as Record<string, string> | undefined)?.[field];
    if (needed && !switches?.[needed])
      throw notAllowed('The platform keeps this setting', 'REFUSALS.PLATFORM_KEEPS_SETTING');
    settings[field] = value;
  }
  if (!collection.core.perEnterprise?.some((field) => field in changes)) throw badRequest('Nothing to change');
  if (isDeepStrictEqual(settings, { ...before }))
    return { enterprises: record.enterprises, updated_by: record['updated_by'] };
  const others = (record.enterprises ?? []).filter((entry) => entry !== before);
  const own = { ...settings, enterprise, updatedAt: now.toISOString(), updated_by: caller.person };
  // The record itself goes on naming who last changed it for all.
  return { enterprises: [...others, own], updated_by: record['updated_by'] };
}
