import './leaflet-plugins.ts';
import { onloadInit } from './start-up.ts';

await onloadInit();
