/// <reference types="pannellum" />
declare module 'leaflet-contextmenu';
declare module 'leaflet-imageoverlay-rotated';
declare module 'pannellum/build/pannellum.js';
declare module 'leaflet-routing-machine/src/control.js';
