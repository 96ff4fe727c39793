import { afterRenderEffect, Component, DestroyRef, ElementRef, inject, input, ViewEncapsulation } from '@angular/core';
import { TranslateService } from '@ngx-translate/core';
import L from 'leaflet';
import type { Place } from '../../../../domain/reports/dashboards/places.ts';

interface TileService {
  readonly url?: string;
  readonly credit?: string;
}
const TILES = (globalThis as { __env?: { map?: { OSM?: TileService } } }).__env?.map?.OSM;
const CLOSEST = 19;
/** More names than these would cover each other; the others show when they are pointed at. */
const MOST_NAMED = 8;

/** Leaflet takes a text as HTML. */
const plain = (textContent: string) => Object.assign(document.createElement('span'), { textContent });

/** Places on a street map that shows them all. */
@Component({
  selector: 'app-map-widget',
  // The library's own elements are not Angular's, so scoped styles would miss them.
  encapsulation: ViewEncapsulation.None,
  template: '',
  styleUrl: './map-widget.component.scss',
})
export class MapWidgetComponent {
  readonly places = input.required<readonly Place[]>();
  readonly #host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  // The wheel and one finger scroll the dashboard; two fingers move the map.
  readonly #map = L.map(this.#host, {
    scrollWheelZoom: false,
    dragging: !L.Browser.mobile,
    zoomAnimation: false,
    maxZoom: CLOSEST,
    zoomControl: false,
  });
  readonly #dots = L.featureGroup().addTo(this.#map);

  constructor() {
    this.#map.attributionControl.setPrefix(false);
    const [zoomInTitle, zoomOutTitle] = ['zoomin', 'zoomout'].map(
      (name) => inject(TranslateService).instant(`MAP_LABELS.${name}`) as string,
    );
    L.control.zoom({ zoomInTitle, zoomOutTitle }).addTo(this.#map);
    if (TILES?.url)
      L.tileLayer(`${TILES.url}{z}/{x}/{y}.png`, { attribution: TILES.credit, maxZoom: CLOSEST }).addTo(this.#map);
    afterRenderEffect(() => {
      const places = this.places();
      this.#dots.clearLayers();
      this.#fit();
      for (const { label, position } of places)
        L.circleMarker(position, { radius: 8, color: '#fff', weight: 2, fillOpacity: 1 })
          .bindTooltip(plain(label), { permanent: places.length <= MOST_NAMED, direction: 'top', offset: [0, -6] })
          .addTo(this.#dots);
    });
    const sizes = new ResizeObserver(() => this.#fit());
    sizes.observe(this.#host);
    inject(DestroyRef).onDestroy(() => {
      sizes.disconnect();
      this.#map.remove();
    });
  }

  #fit(): void {
    const positions = this.places().map(({ position }) => position);
    this.#map.invalidateSize().fitBounds(positions, { padding: [48, 48], animate: false });
  }
}
