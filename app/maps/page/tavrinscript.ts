/*
 * Starts the map page after its side-effect imports have run.
 */
import './leaflet-plugins.ts';
import './popups/install.ts';
import './routing/install.ts';
import { onloadInit } from './start-up.ts';

await onloadInit();
