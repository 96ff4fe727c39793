import type { Values } from '../forms/form-field.ts';
import type { KindPart } from '../forms/form-declaration.ts';

export const addressPart = <T>(inputs?: Values): KindPart<T> => ({
  part: () => import('./address-lines.component.ts').then((file) => file.AddressLinesComponent),
  inputs,
});

/** The contact persons. `of` names the kind of record in the ids of buttons. */
export const contactPart = <T>(of: string): KindPart<T> => ({
  part: () => import('./contact-lines.component.ts').then((file) => file.ContactLinesComponent),
  inputs: { objectType: of },
});

export const preferencesPart = <T>(): KindPart<T> => ({
  title: 'PREFERENCES.TITLE',
  in: ['create', 'edit'],
  part: () => import('./preferences.component.ts').then((file) => file.PreferencesComponent),
});
