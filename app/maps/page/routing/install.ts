import { pairOf } from '../../../../domain/maps/routing/geometry.ts';
import { routing, type Routing } from '../hooks.ts';
import { findPath, getNearestPOI } from './floor-router.ts';
import { bindIndNavContextMenu, enableContextMenuOnMarker } from './indoor-menu.ts';
import { initializeRouter, removeIndoorRoute, removePrevIndoorCoords, showIndoorRoute } from './indoor-route.ts';
import { clearInstructions, connectInstructionBox } from './instruction-box.ts';
import {
  clearMultiFloorNavData,
  findCommonStairsBetweenFloors,
  getFloorlevelStairCases,
  groupLocateMultifloorNavigation,
  restorePrevMultifloorNavPaths,
} from './multi-floor.ts';
import { cancelNavigation, kioskFromToAssets, navpath } from './navigation.ts';
import { nearestFleets } from './nearest-markers.ts';
import { findOutdoorPath, findOutdoorPath2 } from './outdoor-legs.ts';
import { removeOutdoorRoute, showRoute } from './outdoor-route.ts';
import {
  showIndoorNearestPOIRoute,
  showIndoorNearestPOIRouteNOGUI,
  showIndoorShortestMultiplePOIRoute,
} from './poi-routes.ts';

const indoors = { initializeRouter, removeIndoorRoute, removePrevIndoorCoords, showIndoorShortestMultiplePOIRoute };

Object.assign(routing, {
  ...indoors,
  navpath,
  kioskFromToAssets,
  groupLocateMultifloorNavigation,
  nearestFleets,
  clearInstructions,
  clearMultiFloorNavData() {
    cancelNavigation();
    clearMultiFloorNavData();
  },
  getFloorlevelStairCases,
  bindIndNavContextMenu,
  enableContextMenuOnMarker,
  restorePrevMultifloorNavPaths,
  setOFromLatLon: ({ latlng }) => showRoute(pairOf(latlng), undefined),
  setOToLatLon: ({ latlng }) => showRoute(undefined, pairOf(latlng)),
  clearOPath: removeOutdoorRoute,
} satisfies Routing);

// For other scripts of the page.
Object.assign(window, {
  ...indoors,
  showIndoorRoute,
  findPath,
  getNearestPOI,
  findCommonStairsBetweenFloors,
  showIndoorNearestPOIRoute,
  showIndoorNearestPOIRouteNOGUI,
  findOutdoorPath,
  findOutdoorPath2,
});

connectInstructionBox();
