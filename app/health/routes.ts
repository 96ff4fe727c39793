/*
 * Joins the health areas' routes into one list; the router takes the first match, so the order
 * counts.
 */
import type { Routes } from '@angular/router';
import boards from './boards/routes.ts';
import devices from './devices/routes.ts';
import fitness from './fitness/routes.ts';
import share from './share/routes.ts';
import wellness from './wellness/routes.ts';

export default [...fitness, ...devices, ...boards, ...share, ...wellness] satisfies Routes;
