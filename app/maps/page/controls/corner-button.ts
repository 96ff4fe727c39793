import L from 'leaflet';
import { button, element } from '../dom.ts';

/** A control that shows this element, and keeps its clicks and scrolling from the map. */
export function controlOf(position: L.ControlPosition, content: HTMLElement): L.Control {
  L.DomEvent.disableClickPropagation(content).disableScrollPropagation(content);
  // Leaflet looks up the clicked element's parents, which it has lost if the click removed it.
  content.addEventListener('click', (event) => event.stopPropagation());
  return Object.assign(new L.Control({ position }), { onAdd: () => content });
}

export const cornerButton = (position: L.ControlPosition, icon: HTMLElement, text: string, onClick: () => unknown) =>
  controlOf(
    position,
    Object.assign(button('corner-button card', onClick, icon, element('span', '', text)), { title: text }),
  );
