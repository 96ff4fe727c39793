import type { PageKind } from '../../../domain/constants/pages.ts';
import type { KindBlock } from '../forms/form-declaration.ts';

/** The files of a record, below its form and its view. They are kept under the page of the record's kind. */
export const attachments = <T>({ objectType }: { readonly objectType: PageKind }): KindBlock<T> => ({
  in: ['edit', 'view'],
  block: () => import('./record-attachments.component.ts').then((file) => file.RecordAttachmentsComponent),
  inputs: { objectType },
});
