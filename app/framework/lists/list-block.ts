import type { KindBlock } from '../forms/form-declaration.ts';
import type { Kind } from '../kinds/kind.ts';

/** The list of a kind that is declared `under` this one, as an entry of this kind's view. */
export const listBlock = <T, Listed>(listed: Kind<Listed>, own: Partial<KindBlock<T>> = {}): KindBlock<T> => ({
  in: ['view'],
  title: listed.title,
  block: () => import('./list-block.component.ts').then((file) => file.ListBlockComponent),
  ...own,
  inputs: { listed, ...own.inputs },
});
