import { GridStackEngine, Utils, type GridStackMoveOpts, type GridStackNode } from 'gridstack';
import { fitsGrid } from '../../../domain/reports/dashboards/dashboard.ts';

export const cellsOf = ({ x = 0, y = 0, w = 1, h = 1 }: GridStackNode) => ({ x, y, cols: w, rows: h });

/** Nothing is pushed aside: a widget goes only where there is room, or changes places with one of its size. */
export class StillEngine extends GridStackEngine {
  swaps = false;

  override moveNodeCheck(node: GridStackNode, move: GridStackMoveOpts): boolean {
    const { x = node.x, y = node.y, w = node.w, h = node.h } = move;
    const wanted: GridStackNode = { x, y, w, h };
    this.nodeBoundFix(wanted, w !== node.w || h !== node.h);
    if (!fitsGrid(cellsOf(wanted))) return false;
    const [other] = this.collideAll(node, wanted);
    if (!other) return super.moveNodeCheck(node, move);
    if (!this.swaps || w !== node.w || h !== node.h || !Utils.samePos(other, wanted)) return false;
    // Out of the way first, or the move would push it.
    Object.assign(other, { x: node.x, y: node.y, _dirty: true });
    return super.moveNodeCheck(node, move);
  }
}
