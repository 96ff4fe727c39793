import { inject } from '@angular/core';
import { storageKeysEnum } from '../../../domain/constants/storage-keys.ts';
import { INSTANCE_NAME } from '../../core/environment.ts';
import { stored } from '../../core/local-storage.ts';

/** The server installation as people see it named, such as "(DEMO)". */
export const selectedInstance = (): string =>
  `(${(stored(storageKeysEnum.SELECTED_INSTANCE) ?? inject(INSTANCE_NAME)).toUpperCase()})`;
