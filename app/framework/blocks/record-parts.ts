import type { Values } from '../forms/form-field.ts';
import type { KindPart } from '../forms/form-declaration.ts';

export const addressPart = <T>(inputs?: Values): KindPart<T> => ({
  part: () => import('./address-lines.component.ts').then((file) => file.AddressLinesComponent),
  inputs,
});

export const preferencesPart = <T>(): KindPart<T> => ({
  title: 'PREFERENCES.TITLE',
  in: ['create', 'edit'],
  part: () => import('./preferences.component.ts').then((file) => file.PreferencesComponent),
});
