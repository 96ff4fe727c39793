import type { RightsField } from '../../../domain/constants/rights.ts';
import { valueAt } from '../../../domain/records/paths.ts';
import type { TenantRecord } from '../../../domain/records/references.ts';
import { session } from '../../core/session/session.ts';
import type { RecordAction } from '../../framework/actions/record-action.ts';
import type { Values } from '../../framework/forms/form-field.ts';

/** The platform decides what the enterprises may change in what it shares with them. */
export const isPlatformSelected = (): boolean => session.selectedEnterpriseId === 0;

const SWITCHES = 'non_zero_enterprise_settings';

type Switches = Readonly<Record<string, string>>;

/** One check box for each of these switches, which only the platform sees. */
export const enterpriseSwitches = (switches: Switches) =>
  Object.fromEntries(
    Object.entries(switches).map(([name, label]) => [
      `${SWITCHES}.${name}`,
      {
        label,
        control: 'check',
        when: isPlatformSelected,
        view: { format: 'flag' },
        section: 'CONFIG.ENTERPRISES_MAY',
        // Also where nobody sees them.
        send: true,
      } as const,
    ]),
  );

export const allSwitched = (switches: Switches, on: boolean): Values => ({
  [SWITCHES]: Object.fromEntries(Object.keys(switches).map((name) => [name, on])),
});

type Shared = Partial<TenantRecord> & { [SWITCHES]?: object };

/** False where an enterprise looks at a record of the platform that does not let it change this. */
export const mayChange = (name: string) => (record: Shared) =>
  isPlatformSelected() || record.enterprise?.enterprise_id !== 0 || !!valueAt(record, `${SWITCHES}.${name}`);

export const unlessSwitched =
  (name: string) =>
  ({ values }: { values: object }) =>
    !mayChange(name)(values);

/** Phones switch shared records only for the platform, and ask the right to undo it. */
export const onPhone = <T>(right: RightsField): RecordAction<T> => ({
  only: 'sheet',
  right: ({ can }) => session.enterpriseId === 0 && can(right),
});
