import type { AnyCore } from './record-core.ts';

type Counted = Pick<AnyCore, 'tiles' | 'tabs'>;

/** The tab that is declared with the very same criteria as this tile. */
export const tabOfTile = ({ tiles = {}, tabs = {} }: Counted, tile: string): string | undefined =>
  Object.keys(tabs).find((name) => (tabs[name] as unknown) === tiles[tile]);

/** Tiles that stand for tabs count in all of them, or all but the open one's would be 0. */
export const tilesSpanTabs = (core: Counted): boolean =>
  Object.keys(core.tiles ?? {}).some((tile) => tabOfTile(core, tile));
