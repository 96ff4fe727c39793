// The plug-ins add themselves to Leaflet, which must have loaded first.
import 'leaflet';
import 'leaflet-contextmenu';
import 'leaflet-imageoverlay-rotated';
import 'leaflet.markercluster';

/**
 * These typings merge into Leaflet's own, so that maps, markers and overlays carry the plug-ins'
 * members without casts. They emit no code: a signature that differs from its plug-in compiles all
 * the same and fails only when it runs.
 */
declare module 'leaflet' {
  interface ContextMenuItem {
    /** Markup: pass it through `escaped`. */
    text?: string;
    iconCls?: string;
    separator?: boolean;
    disabled?: boolean;
    /**
     * The item's place in the menu, counted from 0.
     */
    index?: number;
    callback?: (at: { latlng: LatLng; relatedTarget?: Layer }) => void;
  }
  interface ContextMenuOptions {
    contextmenu?: boolean;
    contextmenuWidth?: number;
    contextmenuItems?: ContextMenuItem[];
    contextmenuInheritItems?: boolean;
  }
  interface MapOptions extends ContextMenuOptions {}
  interface Map {
    contextmenu: { hide(): void };
  }
  /** Markers and paths have them. */
  interface Layer {
    bindContextMenu(options: ContextMenuOptions): this;
    unbindContextMenu(): this;
  }
  namespace imageOverlay {
    // Three corners are enough for a turned picture, as the fourth follows from them.
    function rotated(
      url: string,
      topLeft: LatLngExpression,
      topRight: LatLngExpression,
      bottomLeft: LatLngExpression,
      options?: ImageOverlayOptions,
    ): ImageOverlay & { reposition(...corners: LatLngExpression[]): void };
  }
}
