import type { PageKind } from '../../../domain/constants/pages.ts';
import type { KindBlock } from '../kinds/kind.ts';

/** The files of a record, below its form and its view. They are kept under the page of the record's kind. */
export const attachments = ({ objectType }: { readonly objectType: PageKind }): KindBlock => ({
  in: ['edit', 'view'],
  load: () => import('./record-attachments.component.ts').then((file) => file.RecordAttachmentsComponent),
  inputs: { objectType },
});
