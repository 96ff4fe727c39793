import { storageKeysEnum } from '../../domain/constants/storage-keys.ts';
import { stored } from '../core/local-storage.ts';
import type { KindField } from '../framework/kinds/kind.ts';

/** The platform decides what the enterprises may change in what it shares with them. */
export const isPlatformSelected = (): boolean => stored(storageKeysEnum.SELECTED_ENTERPRISE) === '0';

const SWITCHES = 'non_zero_enterprise_settings';

/** One check box for each of these switches, which only the platform sees. */
export const enterpriseSwitches = (switches: Readonly<Record<string, string>>) =>
  Object.fromEntries(
    Object.entries(switches).map(([name, label]): [`${typeof SWITCHES}.${string}`, KindField] => [
      `${SWITCHES}.${name}`,
      { label, control: 'check', when: isPlatformSelected, view: { format: 'flag' }, section: 'CONFIG.ENTERPRISES_MAY' },
    ]),
  );
