import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { SHARE_FIGURES_KEY } from '../../../domain/health/boards/share-figures.ts';
import { LAST_VALUE } from '../../../domain/health/reading-kinds.ts';
import { LocalStorageUtils } from '../local-storage.ts';

const NAMES = [storageKeysEnum.CAMHR, storageKeysEnum.CAMHR_LASTDATE, SHARE_FIGURES_KEY];
const BOARD_FIGURES = /^dashboard_\d+_widget_/;

/** Forgets the last readings and board figures on this device, which the next person would see as their own. */
export function forgetReadings(): void {
  for (const key of Object.keys(localStorage))
    if (NAMES.includes(key) || key.startsWith(LAST_VALUE) || BOARD_FIGURES.test(key))
      LocalStorageUtils.removeValue(key);
}
