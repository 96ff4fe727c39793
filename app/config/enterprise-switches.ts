import { storageKeysEnum } from '../../domain/constants/storage-keys.ts';
import type { TenantRecord } from '../../domain/records/references.ts';
import { stored } from '../core/local-storage.ts';
import type { Values } from '../framework/forms/form-field.ts';
import type { KindField } from '../framework/kinds/kind.ts';

/** The platform decides what the enterprises may change in what it shares with them. */
export const isPlatformSelected = (): boolean => stored(storageKeysEnum.SELECTED_ENTERPRISE) === '0';

const SWITCHES = 'non_zero_enterprise_settings';

type Switches = Readonly<Record<string, string>>;

/** One check box for each of these switches, which only the platform sees. */
export const enterpriseSwitches = (switches: Switches) =>
  Object.fromEntries(
    Object.entries(switches).map(([name, label]): [`${typeof SWITCHES}.${string}`, KindField] => [
      `${SWITCHES}.${name}`,
      { label, control: 'check', when: isPlatformSelected, view: { format: 'flag' }, section: 'CONFIG.ENTERPRISES_MAY' },
    ]),
  );

export const allSwitched = (switches: Switches, on: boolean): Values => ({ [SWITCHES]: Object.fromEntries(Object.keys(switches).map((name) => [name, on])) });

/** They are sent even where nobody sees them. */
export const withSwitches = (values: Values): object => ({ [SWITCHES]: values[SWITCHES] });

/** Holds where an enterprise looks at a record of the platform that does not let it change this. */
export const unlessSwitched = (name: string) => (values: Values) => {
  const { enterprise, [SWITCHES]: may } = values as Partial<TenantRecord> & { [SWITCHES]?: Readonly<Record<string, boolean>> };
  return !isPlatformSelected() && enterprise?.enterprise_id === 0 && !may?.[name];
};
